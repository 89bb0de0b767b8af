/*
 * Carries out the arguments that reach into a scene object's components: messages that call
 * methods, and JSON objects that set properties. SendMessage splits a value into a name and a
 * typed argument and calls a fitting method on each component that has one. SetComponentProperties
 * parses the JSON, and SetPropertyByJsonObject picks the owner for each object, then finds,
 * converts and sets one member after another. FindWired and FindProperty are the gate that decides
 * what a script may touch. The ParseJson methods fill the parts that the JSON leaves out from a
 * given value, and also serve the handlers for positions.
 */
using System.Numerics;
using System.Reflection;
using System.Text.Json;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Scripts, and translated texts that replace commands, reach no further than templates do: methods marked as wired,
/// and properties that are wired, show an authored field or are the object's own.
/// </summary>
public static partial class CommonCommandHandlers
{
    /// <summary>
    /// These three members choose the target, so SetPropertyByJsonObject leaves them out when it
    /// sets properties.
    /// </summary>
    private const string PathMember = "_Path";
    private const string ComponentMember = "_Component";
    private const string AddedComponentMember = "_GetOrAddComponent";
    /// <summary>
    /// DeclaredOnly makes the searches climb the base types themselves. That is how they reach
    /// private members of a base class, which reflection doesn't list for the derived type.
    /// </summary>
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>
    /// False only if the key is another one or the value is null. A missing object or listener
    /// still gives true, so that no other handler tries the argument.
    /// </summary>
    public static bool SendMessage(SceneObject? item, string? key, string? value)
    {
        var (message, argument) = ExtractSendMessage(key, value);
        if (message is null)
            return false;
        if (item == null)
            return true;
        // The array fixes the listeners before the first call, so a method that adds or removes
        // components can't disturb the loop.
        var listeners = item!.Components.Select(x => (Component: x, Method: FindWired(x.GetType(), message, argument)))
            .Where(static x => x.Method is not null).ToArray();
        if (listeners.Length == 0)
            Log.Warning($"Nothing on '{item.Name}' can be told '{message}'{(argument is null ? "" : $" with {argument}")}.");
        foreach (var (component, method) in listeners)
            method!.Invoke(component, argument is null ? null : [argument]);
        return true;
    }

    /// <summary>SEND_MESSAGE_INT=Open,3 calls Open with 3; whatever doesn't fit is a name as a whole.</summary>
    public static (string? Message, object? Argument) ExtractSendMessage(string? key, string? value)
    {
        if (key is null || value is null || !StartsWith(key, CommonCommandKeys.SEND_MESSAGE))
            return (null, null);
        // Spaces and commas both separate, and empty parts drop out: "Open,3" and "Open, 3" give
        // Open and 3, but "Open,3,4" has three parts and stays whole.
        if (value.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries) is not [var name, var text])
            return (value, null);
        // The type of the argument matters later, because FindWired compares it with the
        // parameter. A text that fails its guard ends in null: SEND_MESSAGE_BOOL=Open,yes looks
        // for a method named "Open,yes".
        object? argument = key.ToUpperInvariant() switch
        {
            CommonCommandKeys.SEND_MESSAGE_INT when CommandArgs.TryParseInt(text, out var number) => number,
            CommonCommandKeys.SEND_MESSAGE_FLOAT when CommandArgs.TryParseFloat(text, out var number) => number,
            CommonCommandKeys.SEND_MESSAGE_BOOL when text is "true" or "false" => text == "true",
            CommonCommandKeys.SEND_MESSAGE_STRING => text,
            _ => null,
        };
        return argument is null ? (value, null) : (name, argument);
    }

    public static bool SetComponentProperties(SceneObject? item, string? key, string? value)
    {
        if (!IsWord(key, CommonCommandKeys.SET_COMPONENT_PROPERTIES))
            return false;
        // The key is known, so a missing object or unreadable JSON still counts as handled.
        if (item == null || ParseJsonDocument(value) is not { } document)
            return true;
        using (document)
        {
            var root = document.RootElement;
            // A single object is treated as a list of one. The elements read from the document, so
            // they must be used before it is disposed.
            foreach (var element in root.ValueKind == JsonValueKind.Array ? root.EnumerateArray().ToArray() : [root])
                SetPropertyByJsonObject(item!, element);
        }
        return true;
    }

    /// <summary>("_Path": "Head/Hat", "_Component": "Image", "FillAmount": 0.5); without a component, the properties are those of the object itself.</summary>
    public static void SetPropertyByJsonObject(SceneObject item, JsonElement element)
    {
        // TryGetProperty throws on anything but an object, so other entries of a list are skipped
        // here.
        if (element.ValueKind != JsonValueKind.Object)
            return;
        // If nothing is found at the path, the target stays the item itself.
        if (TextOf(element, PathMember) is { } path && item.Transform.Find(path) is { } below)
            item = below.SceneObject;
        // Without an owner the whole object is skipped; the next one in the list still gets its
        // turn.
        if (FindOwner(item, element) is not { } owner)
            return;

        foreach (var member in element.EnumerateObject().Where(x => x.Name is not (PathMember or ComponentMember or AddedComponentMember)))
        {
            // A member that may not be set or can't be converted is passed over, and the rest
            // still apply.
            if (FindProperty(owner.GetType(), member.Name) is { } property && Read(property, owner, member.Value) is { } value)
                property.SetValue(owner, value);
        }
    }

    /// <summary>
    /// With (1, 2) as the fallback, ("x": 5) gives (5, 2).
    /// </summary>
    public static Vector2 ParseJsonVector(JsonElement element, Vector2 otherwise) => new(Part(element, "x", otherwise.X), Part(element, "y", otherwise.Y));

    public static Vector3 ParseJsonVector(JsonElement element, Vector3 otherwise) =>
        new(Part(element, "x", otherwise.X), Part(element, "y", otherwise.Y), Part(element, "z", otherwise.Z));

    public static Vector4 ParseJsonVector(JsonElement element, Vector4 otherwise) =>
        new(Part(element, "x", otherwise.X), Part(element, "y", otherwise.Y), Part(element, "z", otherwise.Z), Part(element, "w", otherwise.W));

    /// <summary>By its four parts, or by "axis" and "angle" in degrees.</summary>
    public static Quaternion ParseJsonQuaternion(JsonElement element, Quaternion otherwise)
    {
        // The element must be a JSON object, which Read makes sure of. Without both members in the
        // right form, the four parts are read instead.
        if (element.TryGetProperty("axis", out var axis) && axis.ValueKind == JsonValueKind.Object && element.TryGetProperty("angle", out var angle)
            && angle.ValueKind == JsonValueKind.Number)
        {
            // The x, y and z of a rotation point along its axis, so they can fill in the parts
            // that "axis" leaves out. Without a rotation they are zero and can't be normalized,
            // hence the X axis.
            var own = new Vector3(otherwise.X, otherwise.Y, otherwise.Z);
            var about = ParseJsonVector(axis, own == Vector3.Zero ? Vector3.UnitX : Vector3.Normalize(own));
            // A zero axis has no direction, so the old rotation stays. The angle is turned into
            // radians: 180 becomes pi.
            return about == Vector3.Zero ? otherwise : Quaternion.CreateFromAxisAngle(Vector3.Normalize(about), angle.GetSingle() * MathF.PI / 180);
        }
        return new(Part(element, "x", otherwise.X), Part(element, "y", otherwise.Y), Part(element, "z", otherwise.Z), Part(element, "w", otherwise.W));
    }

    public static Color ParseJsonColor(JsonElement element, Color otherwise) =>
        new(Part(element, "r", otherwise.R), Part(element, "g", otherwise.G), Part(element, "b", otherwise.B), Part(element, "a", otherwise.A));

    /// <summary>
    /// If both members are given, the one that only looks for the component wins. Null means that
    /// there is nothing to set.
    /// </summary>
    private static object? FindOwner(SceneObject item, JsonElement element)
    {
        if (TextOf(element, ComponentMember) is { } name)
            return TypeRegistry.Find(name, typeof(Component)) is { } type ? item.GetComponent(type) : null;
        // Adds a component only if there is none yet, so repeating the command doesn't pile them
        // up.
        if (TextOf(element, AddedComponentMember) is { } added)
            return TypeRegistry.Find(added, typeof(Component)) is { } addedType ? item.GetComponent(addedType) ?? item.AddComponent(addedType) : null;
        return item;
    }

    private static object? Read(PropertyInfo property, object owner, JsonElement value)
    {
        var type = property.PropertyType;
        // The current value is the base for a vector, rotation or color given in part. A property
        // without a getter starts from zero, no rotation or black.
        var now = property.CanRead ? property.GetValue(owner) : null;
        // Null stands for "can't be read", so a JSON null leaves the property alone instead of
        // clearing it.
        return value.ValueKind switch
        {
            JsonValueKind.String => ReadText(type, value.GetString()!),
            JsonValueKind.Number => ReadNumber(type, value.GetDouble()),
            JsonValueKind.True or JsonValueKind.False => type == typeof(bool) ? value.GetBoolean() : null,
            JsonValueKind.Object when type == typeof(Vector2) => ParseJsonVector(value, now as Vector2? ?? default),
            JsonValueKind.Object when type == typeof(Vector3) => ParseJsonVector(value, now as Vector3? ?? default),
            JsonValueKind.Object when type == typeof(Vector4) => ParseJsonVector(value, now as Vector4? ?? default),
            JsonValueKind.Object when type == typeof(Quaternion) => ParseJsonQuaternion(value, now as Quaternion? ?? Quaternion.Identity),
            JsonValueKind.Object when type == typeof(Color) => ParseJsonColor(value, now as Color? ?? Color.Black),
            _ => null,
        };
    }

    private static object? ReadText(Type type, string text) =>
        type == typeof(string) ? text
        : type == typeof(float) && CommandArgs.TryParseFloat(text, out var single) ? single
        : type == typeof(int) && CommandArgs.TryParseInt(text, out var integer) ? integer
        : type == typeof(double) && CommandArgs.TryParseDouble(text, out var real) ? real
        : type == typeof(long) && CommandArgs.TryParseLong(text, out var large) ? large
        : type == typeof(bool) && text is "true" or "false" ? text == "true"
        : type == typeof(Color) && DialogueUtility.TryParseColor(text, out var color) ? color
        : null;

    /// <summary>
    /// Each case returns the property's exact type, because reflection doesn't narrow a double to a
    /// float or int. Casts drop the fraction, so 2.9 becomes 2, and for a bool anything above zero
    /// is true.
    /// </summary>
    private static object? ReadNumber(Type type, double number) =>
        type == typeof(float) ? (float)number
        : type == typeof(int) ? (int)number
        : type == typeof(double) ? number
        : type == typeof(long) ? (long)number
        : type == typeof(bool) ? number > 0
        : type == typeof(string) ? number.ToString(System.Globalization.CultureInfo.InvariantCulture)
        : null;

    private static MethodInfo? FindWired(Type? type, string name, object? argument)
    {
        // Starts at the component's own type, so the most derived fitting method is found first.
        for (; type is not null && type != typeof(Component); type = type.BaseType)
        {
            foreach (var method in type.GetMethods(Own).Where(x => x.Name == name && x.IsDefined(typeof(WiredAttribute), inherit: true)))
            {
                // The boxed argument must be of the parameter's type: an int 3 doesn't fit a float
                // parameter.
                if (method.GetParameters() is var parameters
                    && (argument is null ? parameters.Length == 0 : parameters.Length == 1 && parameters[0].ParameterType.IsInstanceOfType(argument)))
                {
                    return method;
                }
            }
        }
        return null;
    }

    private static PropertyInfo? FindProperty(Type type, string name)
    {
        // GetProperty finds public properties only and minds the case of the name; the setter must
        // be public too.
        if (type.GetProperty(name) is not { SetMethod.IsPublic: true } property)
            return null;
        if (type == typeof(SceneObject) || property.IsDefined(typeof(WiredAttribute), inherit: true))
            return property;
        for (var at = type; at is not null && at != typeof(Component); at = at.BaseType)
        {
            // An authored field vouches for the property of the same name, whatever the case:
            // m_FillAmount or fillAmount opens FillAmount.
            if (at.GetFields(Own).Any(x => x.IsDefined(typeof(AuthoredAttribute)) && FieldName(x.Name).Equals(name, StringComparison.OrdinalIgnoreCase)))
                return property;
        }
        return null;

        static string FieldName(string field) => field.StartsWith("m_") ? field[2..] : field;
    }

    /// <summary>
    /// Missing, empty and not a text all count as not given, so an empty "_Path" means the object
    /// itself.
    /// </summary>
    private static string? TextOf(JsonElement element, string member) =>
        element.TryGetProperty(member, out var value) && value.ValueKind == JsonValueKind.String && value.GetString() is { Length: > 0 } text ? text : null;

    /// <summary>
    /// Checks the kind first, because ParsePositionComponents may pass the root of a list; every
    /// part then keeps its fallback.
    /// </summary>
    private static float Part(JsonElement element, string name, float otherwise) =>
        element.ValueKind == JsonValueKind.Object && element.TryGetProperty(name, out var part) && part.ValueKind == JsonValueKind.Number
            ? part.GetSingle() : otherwise;
}
