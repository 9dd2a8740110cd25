/*
 * Finds numbers that are too large, not finite, or negative where that makes no sense. A recursive
 * walk by protobuf reflection covers configDatas, objectDatas and mapSetDatas, so a new float,
 * double or 32-bit field in them is checked without a change here. Narrower rules then read the
 * objects and abilities of the view directly. The path grows on the way down, so that a report
 * names the very field or list element.
 */
#include <cmath>
#include <google/protobuf/message.h>

#include "Configuration.pb.h"

#include "checks/ConfigurationView.h"
#include "checks/Rules.h"
#include "core/Format.h"
#include "schema/ElementPath.h"

namespace zandrel {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

/// Far more than anything in a match has.
constexpr double LARGEST_NUMBER = 1'000'000;
constexpr std::uint32_t MOST_CREATED = 100;

/// A number as it is written, whichever kind of field holds it; 0 for a field without one.
double NumberIn(const Message& message, const FieldDescriptor& field, int index) {
    const Reflection& reflection = *message.GetReflection();
    // Takes the getter for a single field and the one for a list element, and picks by the sign of
    // index. Protobuf does not allow the one kind of getter on the other kind of field. A double
    // holds each 32-bit integer exactly, so nothing is lost before the comparison.
    const auto read = [&](auto one, auto element) {
        return static_cast<double>(index < 0 ? (reflection.*one)(message, &field)
                                             : (reflection.*element)(message, &field, index));
    };
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_FLOAT:
            return read(&Reflection::GetFloat, &Reflection::GetRepeatedFloat);
        case FieldDescriptor::CPPTYPE_DOUBLE:
            return read(&Reflection::GetDouble, &Reflection::GetRepeatedDouble);
        case FieldDescriptor::CPPTYPE_INT32:
            return read(&Reflection::GetInt32, &Reflection::GetRepeatedInt32);
        case FieldDescriptor::CPPTYPE_UINT32:
            return read(&Reflection::GetUInt32, &Reflection::GetRepeatedUInt32);
        // Strings, bools, enums and 64-bit integers end here and pass the limit as 0.
        default:
            return 0;
    }
}

void CheckNumbersIn(const ConfigurationView& view, const Message& message, const std::string& path) {
    const Reflection& reflection = *message.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    // Lists only fields that are set. An unset message is therefore not entered, which also ends
    // the recursion for a message type that contains itself.
    reflection.ListFields(message, &fields);
    for (const FieldDescriptor* field : fields) {
        const int count = field->is_repeated() ? reflection.FieldSize(message, field) : 1;
        for (int i = 0; i < count; ++i) {
            const std::string name = path + "/" + field->name();
            const std::string place = field->is_repeated() ? ElementPath(name, i) : name;
            if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
                CheckNumbersIn(view,
                               field->is_repeated() ? reflection.GetRepeatedMessage(message, field, i)
                                                    : reflection.GetMessage(message, field),
                               place);
            } else if (!(std::abs(NumberIn(message, *field, field->is_repeated() ? i : -1)) <= LARGEST_NUMBER)) {
                // The condition is a negated <= because NaN compares false with everything: it is
                // reported here, while a plain > would let it pass. Exactly 1000000 and -1000000
                // are still allowed.
                view.Broken(place, Format("{0} is a number of at most {1}", field->name(), LARGEST_NUMBER));
            }
        }
    }
}

/// Nothing starts with less than nothing, nor costs it.
void CheckStatistics(const ConfigurationView& view, const auto& statistics, const std::string& path) {
    for (int i = 0; i < statistics.size(); ++i) {
        if (statistics[i].value() < 0) view.Broken(ElementPath(path, i), "a statistic does not start below 0");
    }
}

}  // namespace

void CheckNumbers(const ConfigurationView& view) {
    const auto& configuration = view.configuration;
    for (int i = 0; i < configuration.configdatas_size(); ++i)
        CheckNumbersIn(view, configuration.configdatas(i), ElementPath("configDatas", i));
    for (int i = 0; i < configuration.objectdatas_size(); ++i)
        CheckNumbersIn(view, configuration.objectdatas(i), ElementPath("objectDatas", i));
    for (int i = 0; i < configuration.mapsetdatas_size(); ++i)
        CheckNumbersIn(view, configuration.mapsetdatas(i), ElementPath("mapSetDatas", i));
    for (const auto& [type, object] : view.objects)
        CheckStatistics(view, object.data->stats(), object.path + "/stats");
    for (const auto& [type, ability] : view.abilities) {
        CheckStatistics(view, ability.data->stats(), ability.path + "/stats");
        CheckStatistics(view, ability.data->costs(), ability.path + "/costs");
        for (int i = 0; i < ability.data->useeffects_size(); ++i) {
            // An effect without createObject reads as amount 0 and passes; 100 passes too, 101 is
            // reported.
            if (ability.data->useeffects(i).createobject().amount() <= MOST_CREATED) continue;
            view.Broken(ElementPath(ability.path + "/useEffects", i),
                        Format("an ability creates at most {0} objects at once", MOST_CREATED));
        }
    }
}

}  // namespace zandrel
