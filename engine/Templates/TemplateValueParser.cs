using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Nightlore.Engine;

/// <summary>A value that is read from the text of a template's attribute, such as a binding.</summary>
public interface ITemplateText
{
    void SetTemplateText(string text);
}

/// <summary>Turns the text of a template into a value of a field.</summary>
public sealed class TemplateValueParser
{
    private readonly Dictionary<Type, Func<string, object?>> readers = [];

    public TemplateValueParser()
    {
        Add(text => text);
        Add(ReadNumbers<Vector2>(2, x => new(x[0], x[1])));
        Add(ReadNumbers<Vector3>(3, x => new(x[0], x[1], x[2])));
        Add(ReadNumbers<Vector4>(4, x => new(x[0], x[1], x[2], x[3])));
        Add(ReadNumbers<Rect>(4, x => new(x[0], x[1], x[2], x[3])));
        Add(Color.Parse);
    }

    /// <summary>Loads an asset by its address, for fields that contain one. The asset catalogue sets this.</summary>
    public Func<Type, string, object?>? Assets { get; set; }

    /// <summary>Adds a reader for a type, or replaces the existing one, as the theme does for colours.</summary>
    public void Add<T>(Func<string, T> read) => readers[typeof(T)] = text => read(text);

    /// <exception cref="FormatException">The text isn't such a value; the message describes the mistake.</exception>
    public object? Read(Type type, string text)
    {
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return text.Length == 0 ? null : Read(inner, text);
        if (readers.TryGetValue(type, out var read))
            return read(text);
        if (type.IsEnum)
        {
            return Enum.TryParse(type, text, ignoreCase: true, out var value)
                ? value
                : throw new FormatException($"'{text}' is no {type.Name}{NearMiss.Hint(text, Enum.GetNames(type))}");
        }
        if (type.IsPrimitive || type == typeof(decimal))
            return ReadPrimitive(type, text);
        if (type == typeof(Type))
            return TypeRegistry.Find(text) ?? throw new FormatException($"no class is called '{text}'");
        if (typeof(ITemplateText).IsAssignableFrom(type))
        {
            var value = (ITemplateText)Activator.CreateInstance(type)!;
            value.SetTemplateText(text);
            return value;
        }
        if (ElementOf(type) is { } element)
            return ListOf(type, element, text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries).Select(x => Read(element, x)));
        if (type.GetMethod("Parse", BindingFlags.Static | BindingFlags.Public, [typeof(string)]) is { } parse && type.IsAssignableFrom(parse.ReturnType))
            return Parse(parse, text);
        return Assets?.Invoke(type, text) ?? throw new FormatException($"no {type.Name} is found under the address '{text}'");
    }

    internal static Type? ElementOf(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
        : null;

    /// <param name="type">An array or a <see cref="List{T}"/> of the element's type.</param>
    internal static object ListOf(Type type, Type element, IEnumerable<object?> entries)
    {
        var read = entries.ToArray();
        var values = Array.CreateInstance(element, read.Length);
        read.CopyTo(values, 0);
        return type.IsArray ? values : Activator.CreateInstance(type, values)!;
    }

    private static object ReadPrimitive(Type type, string text)
    {
        try
        {
            return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            throw new FormatException($"'{text}' is no {(type == typeof(bool) ? "true or false" : type.Name)}");
        }
    }

    private static object? Parse(MethodInfo parse, string text)
    {
        try
        {
            return parse.Invoke(null, [text]);
        }
        catch (TargetInvocationException e)
        {
            throw new FormatException(e.InnerException!.Message);
        }
    }

    private static Func<string, T> ReadNumbers<T>(int count, Func<float[], T> make) => text =>
    {
        var parts = text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        var numbers = new float[parts.Length];
        for (var i = 0; i < parts.Length; i++)
        {
            if (!float.TryParse(parts[i], CultureInfo.InvariantCulture, out numbers[i]))
                throw new FormatException($"'{parts[i]}' in '{text}' is no number");
        }
        if (numbers.Length == 1 && count > 1)
            return make([.. Enumerable.Repeat(numbers[0], count)]);
        return numbers.Length == count ? make(numbers) : throw new FormatException($"'{text}' needs {count} numbers");
    };
}
