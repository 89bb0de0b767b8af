using System.Collections;
using System.Reflection;
using System.Text.Json.Serialization;

namespace Nightlore.Tests.Wire;

/// <summary>Fills records with values that all differ from each other and from the defaults, down through everything they hold.</summary>
internal sealed class Filler
{
    private const int DeepestRepeat = 2;

    private readonly Stack<Type> path = new();
    private int counter;

    public object Fill(Type type)
    {
        counter++;
        if (Nullable.GetUnderlyingType(type) is { } optional)
        {
            return Fill(optional);
        }

        if (type == typeof(string) || type == typeof(object))
        {
            return "text " + counter;
        }

        if (type == typeof(bool))
        {
            return true;
        }

        if (type.IsEnum)
        {
            var values = Enum.GetValues(type);
            return values.GetValue(1 + (counter % (values.Length - 1)))!;
        }

        if (type.IsPrimitive)
        {
            return type == typeof(float) || type == typeof(double)
                ? Convert.ChangeType(counter + 0.25, type)
                : Convert.ChangeType(1 + (counter % 100), type);
        }

        if (type.IsArray)
        {
            var array = Array.CreateInstance(type.GetElementType()!, 2);
            array.SetValue(Fill(type.GetElementType()!), 0);
            array.SetValue(Fill(type.GetElementType()!), 1);
            return array;
        }

        return typeof(IEnumerable).IsAssignableFrom(type) && type.IsGenericType ? FillCollection(type) : FillRecord(type);
    }

    /// <summary>The members that travel both ways.</summary>
    public static IEnumerable<PropertyInfo> Members(Type type) => type
        .GetProperties(BindingFlags.Public | BindingFlags.Instance)
        .Where(member => member.GetMethod?.IsPublic == true && member.SetMethod?.IsPublic == true && member.GetIndexParameters().Length == 0)
        .Where(member => member.GetCustomAttribute<JsonIgnoreAttribute>()?.Condition != JsonIgnoreCondition.Always);

    private object FillCollection(Type type)
    {
        var collection = Activator.CreateInstance(type)!;
        var held = type.GetGenericArguments();
        for (var i = 0; i < 2; i++)
        {
            if (collection is IDictionary map)
            {
                map[Fill(held[0])] = Fill(held[1]);
            }
            else
            {
                type.GetMethod("Add", held)!.Invoke(collection, [Fill(held[0])]);
            }
        }

        return collection;
    }

    private object FillRecord(Type type)
    {
        var constructor = type.GetConstructors().FirstOrDefault(made => made.GetCustomAttribute<JsonConstructorAttribute>() != null)
            ?? type.GetConstructor([])
            ?? type.GetConstructors().FirstOrDefault();
        path.Push(type);
        var record = constructor == null
            ? Activator.CreateInstance(type)!
            : constructor.Invoke([.. constructor.GetParameters().Select(parameter => Fill(parameter.ParameterType))]);
        foreach (var member in Members(type))
        {
            var holdsItself = path.Count(above => member.PropertyType == above || member.PropertyType.GenericTypeArguments.Contains(above)) >= DeepestRepeat;
            if (!holdsItself)
            {
                member.SetValue(record, Fill(member.PropertyType));
            }
        }

        path.Pop();
        return record;
    }
}
