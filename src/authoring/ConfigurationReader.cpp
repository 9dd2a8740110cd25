/*
 * Turns protobuf text files into one compiled configuration and a tree of the places where its
 * values were written. Parsing uses a copy of the compiled schema with a few more words. Each file
 * has its seasons repeated and its catalogue entries set aside, and the rest is merged into one
 * joined message. Entries take over from their patterns only at the end, since a pattern may stand
 * in a later file. Lists and places change side by side, so that element i of a list keeps part i
 * of the tree.
 */
#include "authoring/ConfigurationReader.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fmt/format.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/text_format.h>
#include <set>
#include <stdexcept>

#include "Configuration.pb.h"

#include "checks/Problems.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::DescriptorProto;
using google::protobuf::FieldDescriptor;
using google::protobuf::FieldDescriptorProto;
using google::protobuf::FileDescriptor;
using google::protobuf::FileDescriptorProto;
using google::protobuf::Message;
using google::protobuf::Reflection;
using google::protobuf::TextFormat;

// The result refers to the field inside the message, so that a caller can go on with it, as the
// `repeat` field does with its type name.
FieldDescriptorProto& AddField(DescriptorProto& message, const char* name, int number,
                               FieldDescriptorProto::Type type) {
    FieldDescriptorProto& field = *message.add_field();
    field.set_name(name);
    field.set_number(number);
    field.set_type(type);
    field.set_label(FieldDescriptorProto::LABEL_OPTIONAL);
    return field;
}

constexpr int FIRST_OWN_NUMBER = 1001;  // far from the fields that travel

/// Gives the catalogue entry `template` and `like`, and a file `repeat`.
void AddWords(DescriptorProto& message) {
    int number = FIRST_OWN_NUMBER;
    // The bare name decides, without the package, and CopySchema passes only the top-level
    // messages of each file.
    if (message.name() == "ConfigData") {
        // `template` becomes number 1001 and `like` 1002. Resolve clears both before an entry
        // reaches the compiled class, which knows neither.
        for (const char* word : {"template", "like"})
            AddField(message, word, number++, FieldDescriptorProto::TYPE_STRING);
    } else if (message.name() == "Configuration") {
        DescriptorProto& repeat = *message.add_nested_type();
        repeat.set_name("Repeat");
        // The nested type is new, so its numbers can start at 1 without meeting compiled fields.
        AddField(repeat, "days", 1, FieldDescriptorProto::TYPE_INT32);
        AddField(repeat, "times", 2, FieldDescriptorProto::TYPE_INT32);
        // The leading dot makes the type name absolute: package, message, nested type.
        AddField(message, "repeat", number, FieldDescriptorProto::TYPE_MESSAGE)
            .set_type_name(".Configuration.Configuration.Repeat");
    }
}

/// Copies the compiled schema file by file and gives it the words that only the source files know.
void CopySchema(const FileDescriptor& file, DescriptorPool& pool) {
    // A file that several others import is built once, at the first visit.
    if (pool.FindFileByName(file.name())) return;
    // BuildFile needs the imports in the pool already, so they go in first.
    for (int i = 0; i < file.dependency_count(); ++i)
        CopySchema(*file.dependency(i), pool);
    FileDescriptorProto copy;
    file.CopyTo(&copy);
    for (auto& message : *copy.mutable_message_type())
        AddWords(message);
    if (!pool.BuildFile(copy)) throw std::logic_error("the schema file " + file.name() + " cannot be extended");
}

// Limits how deep Resolve goes: an entry may follow twenty unresolved patterns, and the twentieth
// may not be like a further one. Patterns resolved earlier have lost their `like` and end the
// chain sooner.
constexpr int LONGEST_CHAIN = 20;

class ParseErrors : public google::protobuf::io::ErrorCollector {
public:
    ParseErrors(std::string path, Problems& found) : file(std::move(path)), problems(found) {}

    void AddError(int line, int, const std::string& message) override { problems.Add({file, line + 1}, message); }

private:
    std::string file;
    Problems& problems;
};

bool IsMessage(const FieldDescriptor& field) {
    return field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
}

// The message type must have a single string field of this name. When the field is unset, its
// default comes back.
std::string TextOf(const Message& message, const char* name) {
    const FieldDescriptor* field = message.GetDescriptor()->FindFieldByName(name);
    return message.GetReflection()->GetString(message, field);
}

// Mirrors the message as a tree of places and recurses into nested messages. A single field gets a
// part only when the text gives it, which is how Inherit tells what was written. A list gets one
// part for each element, in order, so that an index means the same in the tree and in the message.
PlaceTree Locate(const Message& message, const TextFormat::ParseInfoTree& info, const Place& start) {
    PlaceTree tree{start, {}};
    const Descriptor& descriptor = *message.GetDescriptor();
    for (int i = 0; i < descriptor.field_count(); ++i) {
        const FieldDescriptor& field = *descriptor.field(i);
        const int count = field.is_repeated() ? message.GetReflection()->FieldSize(message, &field) : 1;
        Place place = start;
        for (int index = 0; index < count; ++index) {
            // The parse tree takes -1 as the index of a field that is not repeated.
            const int asked = field.is_repeated() ? index : -1;
            const int line = info.GetLocation(&field, asked).line;
            if (line >= 0) place.line = line + 1;  // the elements of "[a, b]" share the line of the first
            if (line < 0 && !field.is_repeated()) break;

            PlaceTree part{place, {}};
            std::string name = field.name();
            if (IsMessage(field)) {
                const Reflection& reflection = *message.GetReflection();
                const Message& inner = field.is_repeated() ? reflection.GetRepeatedMessage(message, &field, index)
                                                           : reflection.GetMessage(message, &field);
                if (const auto* nested = info.GetTreeForNested(&field, asked)) part = Locate(inner, *nested, place);
                // Map entries get a name for each key, in the form `field[key]`, instead of one
                // list of parts. The key has to be a string for this.
                if (field.is_map()) name += "[" + TextOf(inner, "key") + "]";
            }
            tree.parts[name].push_back(std::move(part));
        }
    }
    return tree;
}

/// What tells the elements of a list apart, so that an entry can change one that its pattern has; 0 when nothing does.
int KeyOf(const Message& element) {
    // The kind of a statistic is its key, and for a component it is the number of the member set
    // in its first oneof: member number 7 gives 7, no member gives 0.
    const Descriptor& descriptor = *element.GetDescriptor();
    const Reflection& reflection = *element.GetReflection();
    if (descriptor.full_name() == "Statistics.StatisticValueData") {
        return reflection.GetEnumValue(element, descriptor.FindFieldByName("type"));
    }
    if (descriptor.full_name() == "ComponentData.ComponentData") {
        const FieldDescriptor* kind = reflection.GetOneofFieldDescriptor(element, descriptor.oneof_decl(0));
        return kind ? kind->number() : 0;
    }
    return 0;
}

// Inherit and InheritList call each other, since a matched element may hold lists itself.
void Inherit(Message& own, PlaceTree& ownPlaces, const Message& base, const PlaceTree& basePlaces);

/// The pattern's elements, changed where the entry has one of the same key, then the entry's other ones.
void InheritList(Message& own, std::vector<PlaceTree>& ownPlaces, const Message& base,
                 const std::vector<PlaceTree>& basePlaces, const FieldDescriptor& field) {
    const Reflection& reflection = *own.GetReflection();
    // Collected apart, as copies, because the entry's own list is read until the end. A pattern's
    // [A, B] and an entry's [C, B] give [A, B, C], where B is the entry's with its gaps filled
    // from the pattern's.
    std::vector<std::pair<std::unique_ptr<Message>, PlaceTree>> elements;
    std::set<int> used;
    const auto copy = [&](const Message& list, int index, const PlaceTree& places) {
        const Message& element = reflection.GetRepeatedMessage(list, &field, index);
        elements.emplace_back(element.New(), places);
        elements.back().first->CopyFrom(element);
    };
    const int ownCount = reflection.FieldSize(own, &field);
    for (int i = 0; i < reflection.FieldSize(base, &field); ++i) {
        const Message& pattern = reflection.GetRepeatedMessage(base, &field, i);
        // Finds the entry's first element of the same key and ends at ownCount when there is none.
        int match = 0;
        while (match < ownCount && KeyOf(reflection.GetRepeatedMessage(own, &field, match)) != KeyOf(pattern))
            ++match;
        // An element of the entry is used once only. A second pattern element of the same key is
        // copied unchanged.
        if (match == ownCount || !used.insert(match).second) {
            copy(base, i, basePlaces[static_cast<std::size_t>(i)]);
        } else {
            // The copy of the entry's element plays the part of the entry in Inherit, so its
            // values win over the pattern's.
            copy(own, match, ownPlaces[static_cast<std::size_t>(match)]);
            Inherit(*elements.back().first, elements.back().second, pattern, basePlaces[static_cast<std::size_t>(i)]);
        }
    }
    for (int i = 0; i < ownCount; ++i) {
        if (!used.contains(i)) copy(own, i, ownPlaces[static_cast<std::size_t>(i)]);
    }

    // The list and its places are rewritten together, which keeps their indexes equal.
    reflection.ClearField(&own, &field);
    ownPlaces.clear();
    for (auto& [element, places] : elements) {
        reflection.AddMessage(&own, &field)->CopyFrom(*element);
        ownPlaces.push_back(std::move(places));
    }
}

/// Fills in what the entry does not say itself. A value counts as said when it is written, also when it is 0 or false.
void Inherit(Message& own, PlaceTree& ownPlaces, const Message& base, const PlaceTree& basePlaces) {
    const Reflection& reflection = *own.GetReflection();
    // Goes by the pattern's places and not by its set fields, so a written 0 is inherited as well.
    for (const auto& [name, places] : basePlaces.parts) {
        const FieldDescriptor& field = *own.GetDescriptor()->FindFieldByName(name);
        // Setting one member of a oneof clears the others, so the pattern's member must not
        // displace another one that the entry has chosen. The oneofs that protobuf makes up for
        // `optional` fields do not count here.
        const auto* choice = field.real_containing_oneof();
        if (choice && reflection.HasOneof(own, choice) && !reflection.HasField(own, &field)) continue;

        const auto written = ownPlaces.parts.find(name);
        if (written == ownPlaces.parts.end()) {
            // SwapFields moves one field of whatever type but takes it out of its source. It works
            // on a copy, because other entries may still need the pattern intact.
            const std::unique_ptr<Message> copy(base.New());
            copy->CopyFrom(base);
            reflection.SwapFields(&own, copy.get(), {&field});
            ownPlaces.parts[name] = places;
        } else if (field.is_repeated() && IsMessage(field) && KeyOf(reflection.GetRepeatedMessage(base, &field, 0))) {
            InheritList(own, written->second, base, places, field);
        } else if (!field.is_repeated() && IsMessage(field)) {
            // Merges a nested message value by value, so an entry that writes one value of it
            // still gets the pattern's others.
            Inherit(*reflection.MutableMessage(&own, &field), written->second.front(),
                    reflection.GetMessage(base, &field), places.front());
        }
    }
}

/// Puts the value in the place of the token in all texts of the message.
void FillToken(Message& message, const std::string& token, const std::string& value) {
    const Reflection& reflection = *message.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    // ListFields gives only the fields that are set, so unset texts stay unset.
    reflection.ListFields(message, &fields);
    for (const FieldDescriptor* field : fields) {
        if (IsMessage(*field)) {
            for (int i = 0; field->is_repeated() && i < reflection.FieldSize(message, field); ++i) {
                FillToken(*reflection.MutableRepeatedMessage(&message, field, i), token, value);
            }
            if (!field->is_repeated()) FillToken(*reflection.MutableMessage(&message, field), token, value);
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING && !field->is_repeated()) {
            std::string text = reflection.GetString(message, field);
            // The search goes on behind the inserted value, so a value that contains the token
            // itself does not lead to an endless loop.
            for (std::size_t at = 0; (at = text.find(token, at)) != std::string::npos; at += value.size())
                text.replace(at, token.size(), value);
            reflection.SetString(&message, field, std::move(text));
        }
    }
}

/// "yyyy-MM-dd …", that many days later. What is no date stays as it is; the rules find it.
std::string MoveDate(const std::string& date, int days) {
    constexpr std::size_t DATE_LENGTH = 10;
    int year = 0;
    unsigned month = 0;
    unsigned day = 0;
    // Only the start of the text is read; a time behind the date does not matter here and is put
    // back below.
    if (std::sscanf(date.c_str(), "%4d-%2u-%2u", &year, &month, &day) != 3) return date;
    const std::chrono::year_month_day written{std::chrono::year(year), std::chrono::month(month),
                                              std::chrono::day(day)};
    // Refuses days that the calendar lacks, such as 2023-02-30.
    if (!written.ok()) return date;
    // Counting in days carries over the ends of months and leap days: "2024-02-27 10:00" and 7
    // days give "2024-03-05 10:00".
    const std::chrono::year_month_day moved{std::chrono::sys_days(written) + std::chrono::days(days)};
    // The text from the eleventh character on is kept. The minimum keeps substr from throwing when
    // the text is shorter than ten characters.
    return fmt::format("{:04}-{:02}-{:02}{}", static_cast<int>(moved.year()), static_cast<unsigned>(moved.month()),
                       static_cast<unsigned>(moved.day()), date.substr(std::min(date.size(), DATE_LENGTH)));
}

void MoveDates(Message& message, int days) {
    for (const char* name : {"startDate", "endDate"}) {
        const FieldDescriptor* field = message.GetDescriptor()->FindFieldByName(name);
        // A message type may lack either name, and that one is then passed over.
        if (!field) continue;
        const Reflection& reflection = *message.GetReflection();
        reflection.SetString(&message, field, MoveDate(reflection.GetString(message, field), days));
    }
}

/// Writes the file's events and groups of quests as often as its `repeat` says, each time so many days later. "{n}"
/// counts them.
void RepeatSeasons(Message& message, PlaceTree& tree, Problems& problems) {
    constexpr int MOST_TIMES = 100;
    const Reflection& reflection = *message.GetReflection();
    const FieldDescriptor* word = message.GetDescriptor()->FindFieldByName("repeat");
    // Without `repeat`, texts keep a "{n}" as it is written.
    if (!reflection.HasField(message, word)) return;
    const Message& repeat = reflection.GetMessage(message, word);
    const auto number = [&](const char* name) {
        return repeat.GetReflection()->GetInt32(repeat, repeat.GetDescriptor()->FindFieldByName(name));
    };
    // Both numbers are read before the field is cleared below, since `repeat` refers into the
    // message.
    const int days = number("days");
    const int times = number("times");
    if (times > MOST_TIMES) {
        const Place& place = tree.parts.at(word->name()).front().place;
        return problems.Add(place, fmt::format("seasons are repeated at most {} times", MOST_TIMES));
    }
    // The compiled schema has no such field, so the word leaves both the message and the places
    // before the merge.
    reflection.ClearField(&message, word);
    tree.parts.erase(word->name());

    for (const char* name : {"eventDatas", "questGroups"}) {
        const FieldDescriptor* field = message.GetDescriptor()->FindFieldByName(name);
        // Counted before copies are added, so that only the seasons written in the file are
        // copied.
        const int count = reflection.FieldSize(message, field);
        if (count == 0) continue;
        std::vector<PlaceTree>& places = tree.parts[name];
        // The original is the first time, so the copies begin at 1. With days 7 and times 3 they
        // lie 7 and 14 days later, and their "{n}" becomes 2 and 3.
        for (int time = 1; time < times; ++time) {
            for (int i = 0; i < count; ++i) {
                Message* copy = reflection.AddMessage(&message, field);
                copy->CopyFrom(reflection.GetRepeatedMessage(message, field, i));
                MoveDates(*copy, time * days);
                FillToken(*copy, "{n}", std::to_string(time + 1));
                // A copy keeps the place of its original, so a problem in a later season points to
                // the text that was written.
                places.push_back(PlaceTree(places[static_cast<std::size_t>(i)]));
            }
        }
        // Filled last, because the copies need the token still present in the originals. With
        // times 0 or 1 no copies are made and this alone happens.
        for (int i = 0; i < count; ++i)
            FillToken(*reflection.MutableRepeatedMessage(&message, field, i), "{n}", "1");
    }
}

}  // namespace

// Defined here, where Configuration.pb.h makes the message class complete, because destroying the
// unique_ptr needs the complete type.
ConfigurationSource::ConfigurationSource() : configuration(std::make_unique<::Configuration::Configuration>()) {}
ConfigurationSource::~ConfigurationSource() = default;
ConfigurationSource::ConfigurationSource(ConfigurationSource&&) noexcept = default;
ConfigurationSource& ConfigurationSource::operator=(ConfigurationSource&&) noexcept = default;

// Keeps what Read has gathered between files: entries with a `template` wait in patterns, the
// other entries in items, and the rest goes straight into joined. Finish brings the three together
// and moves the places out, so it can run only once.
class ConfigurationReader::Sources {
public:
    explicit Sources(Problems& found) : problems(found), factory(&pool) {
        // The prototype has to come from the extended schema, since the parser would refuse the
        // added words with the compiled one.
        CopySchema(*::Configuration::Configuration::descriptor()->file(), pool);
        prototype = factory.GetPrototype(pool.FindMessageTypeByName("Configuration.Configuration"));
        entries = prototype->GetDescriptor()->FindFieldByName("configDatas");
        joined.reset(prototype->New());
    }

    void Read(const std::string& file, const std::string& text) {
        const std::unique_ptr<Message> message(prototype->New());
        ParseErrors errors(file, problems);
        TextFormat::ParseInfoTree info;
        TextFormat::Parser parser;
        parser.RecordErrorsTo(&errors);
        parser.WriteLocationsTo(&info);
        // The errors are recorded by now, and nothing of this file is taken.
        if (!parser.ParseFromString(text, message.get())) return;
        // Escapes in the text can build strings that are not UTF-8, and reading the wire form back
        // refuses those. Finish makes the same trip for everything at once; here the name of the
        // file is still known.
        const std::unique_ptr<Message> again(prototype->New());
        if (!again->ParseFromString(message->SerializeAsString())) {
            return problems.Add({file}, "an escaped character is not written in UTF-8");
        }

        // Comes before the message is changed, since the parser's locations go by the original
        // indexes.
        PlaceTree tree = Locate(*message, info, {file, 1});
        RepeatSeasons(*message, tree, problems);
        TakeEntries(*message, tree);
        for (auto& [name, parts] : tree.parts) {
            auto& present = places.parts[name];
            const FieldDescriptor* field = prototype->GetDescriptor()->FindFieldByName(name);
            // A map entry's name, with its key in brackets, belongs to no field. It counts as a
            // single value, so a key given in two files is a problem.
            const bool isList = field && field->is_repeated();
            // MergeFrom would quietly override or mix a single value that two files give, so it is
            // reported with both places.
            if (!present.empty() && !isList) {
                problems.Add(parts.front().place, name + " is already given at " + present.front().place.ToString());
            }
            // MergeFrom appends lists in the same way, so parts and elements stay in the same
            // order.
            std::move(parts.begin(), parts.end(), std::back_inserter(present));
        }
        joined->MergeFrom(*message);
    }

    ConfigurationSource Finish() {
        const Reflection& reflection = *joined->GetReflection();
        for (Entry& entry : items) {
            // The patterns of all files are known only now.
            Resolve(entry, 0);
            const Message& message = *entry.message;
            const FieldDescriptor* metaId = message.GetDescriptor()->FindFieldByName("metaID");
            const int item = message.GetReflection()->GetEnumValue(message, metaId);
            // Done after Resolve, so that a "{item}" from a pattern becomes the name of the entry
            // that inherited it. The pattern keeps its token for the next entry.
            FillToken(*entry.message, "{item}", NameOf(static_cast<MetaID>(item)));
            reflection.AddMessage(joined.get(), entries)->CopyFrom(message);
            places.parts[entries->name()].push_back(std::move(entry.places));
        }
        ConfigurationSource source;
        // The dynamic message and the compiled class share field numbers but no type, so the wire
        // form carries the values across.
        source.configuration->ParseFromString(joined->SerializeAsString());
        source.places = std::move(places);
        return source;
    }

private:
    struct Entry {
        std::unique_ptr<Message> message;
        PlaceTree places;
        // Set while a pattern is on the chain being followed, to notice one that leads back to
        // itself.
        bool isResolving = false;
    };

    void TakeEntries(Message& message, PlaceTree& tree) {
        const Reflection& reflection = *message.GetReflection();
        for (int i = 0; i < reflection.FieldSize(message, entries); ++i) {
            const Message& source = reflection.GetRepeatedMessage(message, entries, i);
            Entry entry{std::unique_ptr<Message>(source.New()),
                        tree.parts[entries->name()][static_cast<std::size_t>(i)]};
            entry.message->CopyFrom(source);
            const std::string name = TextOf(source, "template");
            // An entry with a `template` name becomes a pattern and not an item. Its place is
            // copied before the move, because emplace may take the entry even when the name is
            // known. The earlier template stays.
            if (name.empty()) {
                items.push_back(std::move(entry));
            } else if (const Place place = entry.places.place; !patterns.emplace(name, std::move(entry)).second) {
                problems.Add(place, "there is already a template '" + name + "' at " +
                                        patterns.at(name).places.place.ToString());
            }
        }
        // The entries leave the message and the places, so that the merge in Read does not bring
        // them in beside the ones Finish adds.
        reflection.ClearField(&message, entries);
        tree.parts.erase(entries->name());
    }

    /// Gives the entry what its pattern has, and the pattern what its own one has.
    void Resolve(Entry& entry, int depth) {
        // The name is read before both words are cleared. Clearing also marks the work as done: a
        // pattern that several entries use is resolved for the first one and returns early for the
        // others.
        const std::string name = TextOf(*entry.message, "like");
        const Reflection& reflection = *entry.message->GetReflection();
        for (const char* word : {"template", "like"}) {
            reflection.ClearField(entry.message.get(), entry.message->GetDescriptor()->FindFieldByName(word));
        }
        if (name.empty()) return;

        // Looked up before the next line erases it.
        const Place place = entry.places.Find("like");
        entry.places.parts.erase("like");
        const auto pattern = patterns.find(name);
        if (pattern == patterns.end()) return problems.Add(place, "there is no template '" + name + "'");
        // With A like B and B like A, an entry like A follows A, then B, and meets A again while
        // it is marked.
        if (pattern->second.isResolving) return problems.Add(place, "the template '" + name + "' is like itself");
        if (depth == LONGEST_CHAIN) return problems.Add(place, "too many templates are like one another");
        pattern->second.isResolving = true;
        // The pattern is completed before the entry takes from it, so values come down the whole
        // chain and the nearer ones win.
        Resolve(pattern->second, depth + 1);
        pattern->second.isResolving = false;
        // Resolve cleared the word in the message but left its place, which the entry would
        // otherwise take over.
        pattern->second.places.parts.erase("template");
        Inherit(*entry.message, entry.places, *pattern->second.message, pattern->second.places);
    }

    Problems& problems;
    // Members are destroyed in reverse order, so the messages below go first, then the factory,
    // and last the pool that holds their descriptors. Moving this line down would break that.
    DescriptorPool pool;
    google::protobuf::DynamicMessageFactory factory;
    // Belongs to the factory, as the field descriptor below belongs to the pool; neither is freed
    // here.
    const Message* prototype = nullptr;
    const FieldDescriptor* entries = nullptr;
    std::unique_ptr<Message> joined;  // all but the catalogue entries
    PlaceTree places;
    // Kept in the order of reading, which becomes the order of the catalogue.
    std::vector<Entry> items;
    std::map<std::string, Entry> patterns;
};

ConfigurationReader::ConfigurationReader(Problems& found) : sources(std::make_unique<Sources>(found)) {}
// Sources is only declared in the header, and destroying its unique_ptr needs the complete class.
ConfigurationReader::~ConfigurationReader() = default;

void ConfigurationReader::Read(const std::string& file, const std::string& text) {
    sources->Read(file, text);
}
ConfigurationSource ConfigurationReader::Finish() {
    return sources->Finish();
}

}  // namespace zandrel
