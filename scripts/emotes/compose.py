#!/usr/bin/env python3
"""Composes the emotes of the guardians: every head of heads/ with every feeling in every look.

Each build runs it. What the attributes of a head mean stands in docs/engine.md.
"""
import pathlib
import re
import sys
import xml.etree.ElementTree as xml

from features import LINE, Face, cheeks, eyes, mouth, number, sign, tears

HERE = pathlib.Path(__file__).resolve().parent
ART = HERE.parents[1] / "content/art"
# How the head is held: turned by degrees around the neck, moved, scaled.
POSES = {"happy": (4, 0, 0, .97), "laugh": (-8, 1, 0, .95), "cool": (-5, 0, 0, .97), "angry": (0, 0, .5, .97),
         "very-sad": (5, 0, 1.5, .95)}
BLOOD, FLUSH = "#ff5a3c", .52  # rises to the skin in anger


def for_feeling(element, feeling):
    """An element of a head as text."""
    values = {key: value for key, value in element.items() if "." not in key}
    values |= {key.removesuffix("." + feeling): value for key, value in element.items() if key.endswith("." + feeling)}
    if feeling not in values.pop("only", feeling).split(): return ""
    isTwin = values.pop("twin", None)
    tag = element.tag.split("}")[1]
    inner = "".join(for_feeling(child, feeling) for child in element)

    def text(): return f"<{tag}" + "".join(f' {key}="{value}"' for key, value in values.items()) + (f">{inner}</{tag}>" if inner else "/>")
    one = text()
    if not isTwin: return one
    values["transform"] = ("matrix(-1 0 0 1 64 0) " + values.get("transform", "")).strip()
    return one + text()


def flush(text, colours):
    """The same with blood in the skin."""
    for colour in colours:
        parts = [round(int(colour[i:i + 2], 16) * (1 - FLUSH) + int(BLOOD[i:i + 2], 16) * FLUSH) for i in (1, 3, 5)]
        text = text.replace(colour, "#" + "".join(f"{part:02x}" for part in parts))
    return text


def compose(head, feeling):
    face = Face(head, feeling)
    place = [element.get("id") for element in head].index("face")
    behind, before = ("".join(for_feeling(element, feeling) for element in part) for part in (head[:place], head[place + 1:]))
    if feeling == "angry": behind, before = (flush(part, head.get("data-skin", "").split()) for part in (behind, before))
    turn, x, y, scale = POSES[feeling]
    turn, scale = turn * float(head.get("data-calm", 1)), scale * float(head.get("data-scale", 1))
    pose = f"translate({number(32 + x)} {number(36 + y)}) rotate({number(turn)}) scale({number(scale)}) translate(-32-36)"
    drawing = behind + cheeks(face, feeling) + eyes(face, feeling) + mouth(face, feeling) + before
    if feeling == "very-sad": drawing += tears(face)
    return ('<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64" viewBox="0 0 64 64">'
            f'<g fill="none" stroke="{LINE}" stroke-width="3.5" stroke-linecap="round" stroke-linejoin="round">'
            f'<g transform="{pose}">{drawing}</g>{sign(face, feeling)}</g></svg>\n')


def recolour(head, skin):
    """Only the head gets the colours of another look; tears and mouths are the same for everybody."""
    table = dict(line.split() for line in skin.read_text().splitlines() if line)
    for element in head.iter():
        for key, value in element.items():
            element.set(key, re.sub(r"#[0-9a-f]{6}", lambda found: table.get(found[0], found[0]), value))


def read(file):
    try: return xml.parse(file).getroot()
    except xml.ParseError as error: sys.exit(f"{file}: {error}")


def main():
    files = {}
    for file in sorted((HERE / "heads").glob("*.svg")):
        for look in (0, 1):
            head = read(file)
            skin = ART / "guardians" / f"{file.stem}.{look}.skin"
            if look and not skin.exists(): continue
            if look: recolour(head, skin)
            for feeling in POSES:
                name = f"emote-{file.stem}-{look}-{head.get('data-' + feeling, feeling)}.svg"
                files[name] = compose(head, feeling)
    # They lie among those that are drawn by hand, and only they are no sources.
    files[".gitignore"] = "".join(f"/{name}\n" for name in (".gitignore", *files))
    for name, text in files.items():
        file = ART / "emotes" / name
        if not file.exists() or file.read_text() != text: file.write_text(text)


if __name__ == "__main__":
    main()
