/*
 * Lays out the test canvas in fixed coordinates and writes the replies and the log lines on it.
 * Build goes through the form, the account buttons, the function buttons and the reply. It leaves
 * pointers behind through which the rest of the class reads the fields and fills the texts, so it
 * has to run first. The buttons call back into this manager, which has to outlive them.
 */
#include "client/developer/BackendFunctions.h"
#include "client/developer/TestAppManager.h"
#include "core/Clock.h"
#include "core/Format.h"
#include "core/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

namespace {

constexpr float HEAD = 58;
// Only x and width count; the rows of the form bring their own y.
constexpr Rectangle FORM{24, 0, 330, 0};
// Ten rows of 39 fit into the 390, which makes room for twenty buttons in two columns. An eleventh
// row would begin at 486 and run over the heading of the log at 492.
constexpr Rectangle FUNCTIONS{384, 96, 420, 390};
constexpr Rectangle LOG{384, 518, 420, 178};
constexpr Rectangle REPLY{826, 92, 430, 604};
// Six lines of 26 below a margin of 10 end at 166, within the 178 of LOG. More lines need a higher
// LOG.
constexpr std::size_t MOST_LOG_LINES = 6;

/// From the upper left corner of the parent, y downwards.
SceneObject& Put(SceneObject& object, const Rectangle& place) {
    // The anchor's y is 1 at the top and grows upwards, hence the minus: a y of 14 puts the object
    // 14 below the upper edge.
    object.Rect().SetCorner({0, 1}, {place.x, -place.y});
    object.Rect().SetSize(place.Size());
    return object;
}

Text& PutText(SceneObject& parent, std::string_view words, const Rectangle& place, float size = style::SMALL_SIZE) {
    Text& text = AddLabel(parent, words, size);
    text.style.align = TextAlign::START;
    text.style.smallestSize = size * 0.6F;
    text.outline = 0;
    Put(text.object, place);
    return text;
}

Text& PutName(SceneObject& parent, std::string_view words, const Rectangle& place) {
    Text& name = PutText(parent, words, place);
    name.color = style::FAINT_TEXT;
    return name;
}

// What is put into a well counts its place from the well's corner, not from the canvas.
SceneObject& PutWell(SceneObject& parent, const Rectangle& place) {
    SceneObject& well = Put(AddRectangle(parent, "Well", {}), place);
    well.Add<Image>("interface/field");
    return well;
}

}  // namespace

void TestAppManager::Build() {
    object.Rect().Stretch();
    SceneObject& ground = object.Child("Ground");
    ground.Rect().Stretch(-400, -400, -400, -400);
    ground.Add<Image>().color = style::WELL;
    SceneObject& line = object.Child("Line");
    Put(line, {-400, HEAD, 2080, 2});
    line.Add<Image>().color = style::BAR;
    PutText(object, "Backend functions", {24, 14, 700, 34}, 23);
    firebaseStatusText = &PutText(object, "", {826, 18, 430, 30});
    firebaseStatusText->style.align = TextAlign::RIGHT;
    BuildForm();
    BuildAccountButtons();
    BuildFunctionButtons();
    BuildReply();
}

// A name and its field take 22 + 36 = 58, so the tops in BuildForm, 64 apart, leave 6 between one
// field and the next name.
TextField& TestAppManager::AddField(const char* name, float top) {
    PutName(object, name, {FORM.x, top, FORM.width, 20});
    TextField& field = AddTextField(object, "");
    Put(field.object, {FORM.x, top + 22, FORM.width, 36});
    field.GetLabel().style.size = style::SMALL_SIZE;
    return field;
}

void TestAppManager::BuildForm() {
    emailInputField = &AddField("E-mail", 70);
    emailInputField->content = TextField::Content::EMAIL;
    passwordInputField = &AddField("Password", 134);
    passwordInputField->content = TextField::Content::PASSWORD;
    userNameField = &AddField("User name", 198);
    otherInputField = &AddField("Free argument *", 262);
    userDataInputField = &AddField("User data (JSON)", 326);
    emailSubscriberToggle = &AddToggle(object, "Wants news by e-mail");
    Put(emailSubscriberToggle->object, {FORM.x, 390, FORM.width, 40});
}

void TestAppManager::AddActionButton(const Rectangle& place, std::string_view label, std::function<void()> action) {
    Button& button = AddButton(object, label);
    Put(button.object, place);
    // Taken without a test: it relies on AddButton having put a Text below the button.
    Text& words = *button.object.FindBelow<Text>(SceneObject::Finding::ALL);
    words.display = false;
    words.outline = style::OUTLINE;
    words.style.size = style::SMALL_SIZE;
    words.style.smallestSize = 9;
    words.rect.Stretch(8, 5, 8, 3);
    button.Clicked.Add(std::move(action));
}

void TestAppManager::BuildAccountButtons() {
    constexpr Vector2 STEP{169, 42};
    const std::pair<const char*, void (TestAppManager::*)()> actions[] = {
        {"Sign in", &TestAppManager::SignInWithEmailClick},
        {"Guest", &TestAppManager::SignInAnonymouslyClick},
        {"Create", &TestAppManager::CreateWithEmailClick},
        {"Link e-mail", &TestAppManager::LinkEmailToAnonymousClick},
        {"New password", &TestAppManager::SendPasswordResetEmailClick},
        {"Sign out", &TestAppManager::SignOutClick},
        {"Save data", &TestAppManager::SaveUserData},
        {"Load data", &TestAppManager::LoadUserData},
    };
    for (std::size_t index = 0; index < std::size(actions); ++index) {
        const auto column = static_cast<float>(index % 2);
        const auto row = static_cast<float>(index / 2);
        const auto& [label, action] = actions[index];
        // Entry 5, "Sign out", stands in column 1 and row 2, at x 24 + 169 = 193 and y 444 + 84 =
        // 528. The method pointer is copied into the function, since the table is gone when this
        // method returns.
        AddActionButton({FORM.x + column * STEP.x, 444 + row * STEP.y, STEP.x - 8, STEP.y - 4}, label,
                        [this, run = action] { (this->*run)(); });
    }
    PutName(object, "signed in as", {FORM.x, 622, FORM.width, 20});
    loggedInEmailAddressText = &PutText(object, "Logged Out", {FORM.x, 642, FORM.width, 20});
    loggedInUserIDText = &PutName(object, "", {FORM.x, 664, 230, 20});
    loggedInUserStatusText = &PutName(object, "", {FORM.x + 240, 664, 90, 20});
}

void TestAppManager::BuildFunctionButtons() {
    constexpr Vector2 STEP{214, 39};
    PutName(object, "Functions (* takes the free argument)", {FUNCTIONS.x, 70, FUNCTIONS.width, 20});
    const std::vector<BackendFunction>& functions = AllBackendFunctions();
    for (std::size_t index = 0; index < functions.size(); ++index) {
        const auto column = static_cast<float>(index % 2);
        const auto row = static_cast<float>(index / 2);
        // The function keeps a reference to the entry, so the list of AllBackendFunctions must
        // neither move nor shrink while the buttons are there.
        AddActionButton({FUNCTIONS.x + column * STEP.x, FUNCTIONS.y + row * STEP.y, STEP.x - 8, STEP.y - 4},
                        functions[index].label, [this, &function = functions[index]] { CallFunction(function); });
    }
    PutName(object, "Log", {LOG.x, LOG.y - 26, LOG.width, 20});
    log = &PutWell(object, LOG);
}

void TestAppManager::BuildReply() {
    PutName(object, "Reply", {REPLY.x + 16, 70, REPLY.width, 20});
    SceneObject& panel = PutWell(object, REPLY);
    resultText = &PutText(panel, "", {16, 12, 280, 26}, style::TEXT_SIZE);
    durationText = &PutName(panel, "", {300, 14, 114, 22});
    durationText->style.align = TextAlign::RIGHT;
    SceneObject& frame = Put(AddRectangle(panel, "Data", {}), {8, 46, REPLY.width - 16, REPLY.height - 56});
    ScrollView& list = AddList(frame);
    responseDataText = &AddLabel(*list.content, "", style::SMALL_SIZE);
    responseDataText->style.align = TextAlign::START;
    responseDataText->outline = 0;
}

void TestAppManager::ShowReply(const DataWrapper& data) {
    constexpr std::size_t MOST_BYTES = 20'000;  // an account with everything is longer than anybody reads
    // Bytes that are no valid UTF-8 become replacement characters here; by default, dump would
    // throw on them.
    const std::string text = data.BaseData().dump(2, ' ', false, DataWrapper::Json::error_handler_t::replace);
    responseDataText->SetText(CutText(text, MOST_BYTES));
}

/// The newest below all others.
void TestAppManager::Note(std::string_view line, const Color& color) {
    constexpr float HEIGHT = 26;
    const std::int64_t second = scene.clock.GetUnixTime();
    // Second 90061 gives 25 % 24 = 1 hour, 1501 % 60 = 1 minute and 1 second, so "01:01:01", in
    // UTC. The place is left empty, as the loop below sets it.
    Text& text =
        PutText(*log, Format("{0:02}:{1:02}:{2:02}  {3}", second / 3600 % 24, second / 60 % 60, second % 60, line), {});
    text.color = color;
    logLines.push_back(&text.object);
    if (logLines.size() > MOST_LOG_LINES) {
        logLines.front()->Destroy();
        logLines.pop_front();
    }
    // All rows are set anew, since the lines move up by one when the oldest goes.
    for (std::size_t row = 0; row < logLines.size(); ++row)
        Put(*logLines[row], {14, 10 + static_cast<float>(row) * HEIGHT, LOG.width - 28, HEIGHT});
}

}  // namespace zandrel
