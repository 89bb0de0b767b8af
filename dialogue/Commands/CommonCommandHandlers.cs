/*
 * Turns the texts of command arguments into changes to a scene object: its place, rotation, scale,
 * rect, name, tag, layer and active state. SetTransformProperties tries the transform setters in
 * turn until one claims the key. Those setters hand the current value to ParsePositionComponents,
 * which replaces the parts it can read, and write the result back. That parser takes a single
 * part, JSON in round brackets or a comma list, and ParseJsonDocument tells it which of the last
 * two it has. The fade methods only read a time and leave its use to the caller.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using System.Text.Json;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Applies one keyed argument to one object. Each method returns whether it knows the key, so that a command can try one after another;
/// a value that can't be read then changes nothing.
/// </summary>
public static partial class CommonCommandHandlers
{
    private static readonly char[] listSeparator = [','];

    private delegate void SetVector(RectTransform rect, Vector2 value);

    /// <summary>The story doesn't wait for a command with WAIT=false.</summary>
    public static Routine? RoutineWaiting(Routine? routine, DialogueCommand command) =>
        command.TryGetValue(CommonCommandKeys.WAIT, out var value) && "false".Equals(value, StringComparison.OrdinalIgnoreCase) ? null : routine;

    /// <summary>
    /// SetPosition goes first and runs even without an object, so position keys are claimed either
    /// way. The other setters need the object; without it their keys come back as unknown.
    /// </summary>
    public static bool SetTransformProperties(SceneObject? item, Transform? storyScene, string? key, string? value) =>
        SetPosition(item, storyScene, key, value)
        || item != null && (SetRotation(item, key, value) || SetScale(item, key, value) || SetMinAnchors(item, key, value) || SetMaxAnchors(item, key, value)
            || SetAnchoredPivot(item, key, value) || SetAnchoredOffsetMin(item, key, value) || SetAnchoredOffsetMax(item, key, value)
            || SetAnchoredSizeDelta(item, key, value));

    /// <summary>POSITION counts in the space of the story's stage.</summary>
    public static bool SetPosition(SceneObject? item, Transform? storyScene, string? key, string? value)
    {
        if (key is null || value is null)
            return false;
        var transform = item == null ? null : item!.Transform;
        // Compared by its beginning, because the key may carry a part, as in POSITION_X.
        if (StartsWith(key, CommonCommandKeys.POSITION))
        {
            // The position is taken into the stage's space, changed there and taken back, so
            // POSITION_X=2 moves the object along the stage's own axis even if the stage is
            // turned. Without a stage nothing moves, but the key is still claimed.
            if (transform is not null && storyScene != null)
                transform.Position = storyScene!.TransformPoint(
                    ParsePositionComponents(CommonCommandKeys.POSITION, storyScene.InverseTransformPoint(transform.Position), key, value));
            return true;
        }
        if (StartsWith(key, CommonCommandKeys.WORLD_POSITION))
        {
            if (transform is not null)
                transform.Position = ParsePositionComponents(CommonCommandKeys.WORLD_POSITION, transform.Position, key, value);
            return true;
        }
        if (StartsWith(key, CommonCommandKeys.LOCAL_POSITION))
        {
            if (transform is not null)
                transform.LocalPosition = ParsePositionComponents(CommonCommandKeys.LOCAL_POSITION, transform.LocalPosition, key, value);
            return true;
        }
        // This word alone counts only as it is written.
        if (!key.StartsWith(CommonCommandKeys.ANCHORED_POSITION, StringComparison.Ordinal))
            return false;
        // Other transforms have no anchored position; the key is claimed for them without effect.
        if (transform is RectTransform rect)
            rect.AnchoredPosition3D = ParsePositionComponents(CommonCommandKeys.ANCHORED_POSITION, rect.AnchoredPosition3D, key, value);
        return true;
    }

    public static bool SetRotation(SceneObject item, string? key, string? value)
    {
        if (key is null || value is null)
            return false;
        // Goes through angles in degrees, so that ROTATION_Y=90 can replace one angle and hand the
        // other two back as they were read.
        if (StartsWith(key, CommonCommandKeys.ROTATION))
            item.Transform.Rotation =
                Angles.ToRotation(ParsePositionComponents(CommonCommandKeys.ROTATION, Positive(Angles.FromRotation(item.Transform.Rotation)), key, value));
        else if (StartsWith(key, CommonCommandKeys.LOCAL_ROTATION))
            item.Transform.LocalRotation = Angles.ToRotation(
                ParsePositionComponents(CommonCommandKeys.LOCAL_ROTATION, Positive(Angles.FromRotation(item.Transform.LocalRotation)), key, value));
        else
            return false;
        return true;

        static Vector3 Positive(Vector3 degrees) => new(Turn(degrees.X), Turn(degrees.Y), Turn(degrees.Z));
        // In C# the remainder keeps the sign of the dividend, so a full turn is added and the
        // remainder taken again: -90 becomes 270, and 450 becomes 90.
        static float Turn(float degrees) => (degrees % 360 + 360) % 360;
    }

    public static bool SetScale(SceneObject item, string? key, string? value) => SetCustomScale(item, key, value, x => item.Transform.LocalScale = x);

    /// <summary>Called with the scale instead of setting it on the transform.</summary>
    public static bool SetCustomScale(SceneObject item, string? key, string? value, Action<Vector3> setScale)
    {
        if (key is null || value is null || !StartsWith(key, CommonCommandKeys.LOCAL_SCALE))
            return false;
        // The parts not named come from the object's current local scale, even if the caller puts
        // the result elsewhere.
        setScale(ParsePositionComponents(CommonCommandKeys.LOCAL_SCALE, item.Transform.LocalScale, key, value));
        return true;
    }

    /// <summary>Adds to an offset that the caller keeps.</summary>
    public static bool OffsetPosition(SceneObject? item, string? key, string? value, ref Vector3 offset)
    {
        if (key is null || value is null || !StartsWith(key, CommonCommandKeys.OFFSET_POSITION))
            return false;
        // Starts from zero and not from the offset, so parts not named add nothing:
        // OFFSET_POSITION_X=2 given twice adds 4 to x alone.
        offset += ParsePositionComponents(CommonCommandKeys.OFFSET_POSITION, default, key, value);
        return true;
    }

    /// <summary>
    /// This and the rect setters below differ only in their word and property; SetRect does the
    /// work.
    /// </summary>
    public static bool SetMinAnchors(SceneObject item, string? key, string? value) =>
        SetRect(item, CommonCommandKeys.ANCHOR_MIN, key, value, x => x.AnchorMin, (x, v) => x.AnchorMin = v);

    public static bool SetMaxAnchors(SceneObject item, string? key, string? value) =>
        SetRect(item, CommonCommandKeys.ANCHOR_MAX, key, value, x => x.AnchorMax, (x, v) => x.AnchorMax = v);

    public static bool SetAnchoredPivot(SceneObject item, string? key, string? value) =>
        SetRect(item, CommonCommandKeys.ANCHORED_PIVOT, key, value, x => x.Pivot, (x, v) => x.Pivot = v);

    public static bool SetAnchoredOffsetMin(SceneObject item, string? key, string? value) =>
        SetRect(item, CommonCommandKeys.ANCHORED_OFFSET_MIN, key, value, x => x.OffsetMin, (x, v) => x.OffsetMin = v);

    public static bool SetAnchoredOffsetMax(SceneObject item, string? key, string? value) =>
        SetRect(item, CommonCommandKeys.ANCHORED_OFFSET_MAX, key, value, x => x.OffsetMax, (x, v) => x.OffsetMax = v);

    public static bool SetAnchoredSizeDelta(SceneObject item, string? key, string? value) =>
        SetRect(item, CommonCommandKeys.ANCHORED_SIZE_DELTA, key, value, x => x.SizeDelta, (x, v) => x.SizeDelta = v);

    /// <summary>One part by the key's last letter, or parts by name, or up to three in a row. What can't be read stays as it was.</summary>
    public static Vector3 ParsePositionComponents(string expectedWord, Vector3 start, string key, string value)
    {
        // Only the length is compared, so the caller must have checked that the key begins with
        // the word. A longer key names one part: POSITION_Y=3 turns (1, 2, 0) into (1, 3, 0). A
        // last letter other than Y or Z means X.
        if (key.Length > expectedWord.Length)
        {
            if (CommandArgs.TryParseFloat(value, out var part))
                start[char.ToUpperInvariant(key[^1]) switch { 'Y' => 1, 'Z' => 2, _ => 0 }] = part;
            return start;
        }
        // Tried before the comma list, because JSON with several members has commas too. The
        // vector is built before the document is disposed.
        if (ParseJsonDocument(value) is { } document)
        {
            using (document)
                return ParseJsonVector(document.RootElement, start);
        }
        var parts = value.Split(',');
        // The list may be shorter than the vector: 1,2 turns (7, 8, 9) into (1, 2, 9). Parts after
        // the third are ignored.
        for (var i = 0; i < Math.Min(3, parts.Length); i++)
        {
            if (CommandArgs.TryParseFloat(parts[i], out var part))
                start[i] = part;
        }
        return start;
    }

    public static bool TryGetFade(DialogueCommand command, string fadeWord, float defaultTime, out float seconds)
    {
        // Set up front, because the search below may end before the other overload gives it a
        // value.
        seconds = defaultTime;
        return command.TryGetCommandArgs(fadeWord, out var argument) && TryGetFade(argument, fadeWord, defaultTime, out seconds);
    }

    public static bool TryGetFade(CommandArgs argument, string fadeWord, float defaultTime, out float seconds)
    {
        // True means only that the word is there. The default time goes to ParseFloat as its
        // fallback, so the result alone doesn't tell whether a time was written.
        var isFade = argument.EqualsKey(fadeWord);
        seconds = isFade ? argument.ParseFloat(defaultTime) : defaultTime;
        return isFade;
    }

    public static float GetFadeOrDefault(DialogueCommand command, string fadeWord, float defaultTime) =>
        TryGetFade(command, fadeWord, defaultTime, out var seconds) ? seconds : defaultTime;

    public static float GetFadeOrDefault(CommandArgs argument, string fadeWord, float defaultTime) =>
        TryGetFade(argument, fadeWord, defaultTime, out var seconds) ? seconds : defaultTime;

    public static bool SetSceneObjectActive(SceneObject item, string? key, string? value)
    {
        if (!IsWord(key, CommonCommandKeys.ACTIVE))
            return false;
        // Only these two spellings count. Anything else, such as True, leaves the state alone,
        // though the key is claimed.
        if (value is "true" or "false")
            item.SetActive(value == "true");
        return true;
    }

    public static bool SetSceneObjectName(SceneObject item, string? key, string? value)
    {
        if (!IsWord(key, CommonCommandKeys.NAME))
            return false;
        // An empty value keeps the old name instead of clearing it.
        if (!string.IsNullOrEmpty(value))
            item.Name = value;
        return true;
    }

    public static bool SetSceneObjectLayer(SceneObject item, string? key, string? value)
    {
        if (!IsWord(key, CommonCommandKeys.LAYER))
            return false;
        if (string.IsNullOrEmpty(value))
            return true;
        // A number is taken as the layer's index before names are tried, so a layer named "3"
        // can't be reached by that name.
        var layer = int.TryParse(value, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : Layers.Find(value);
        // Layers run from 0 to 31. Anything outside is logged and leaves the object where it was.
        if (layer is >= 0 and < 32)
            item.Layer = layer;
        else
            Log.Error($"A story puts '{item.Name}' on the layer '{value}', which doesn't exist.");
        return true;
    }

    public static bool SetSceneObjectTag(SceneObject item, string? key, string? value)
    {
        if (!IsWord(key, CommonCommandKeys.TAG))
            return false;
        if (!string.IsNullOrEmpty(value))
            item.Tag = value;
        return true;
    }

    /// <summary>JSON in round brackets, which command lines keep together: ("x": 1, "y": 2).</summary>
    public static bool TryGetJsonString(string? text, out string? json)
    {
        json = null;
        // Nothing is trimmed: the brackets must be the very first and last characters. Null and
        // shorter texts fail too.
        if (text is not ['(', .., ')'])
            return false;
        var copy = new StringBuilder(text.Length);
        var isQuoted = false;
        for (var i = 0; i < text.Length; i++)
        {
            // A quote behind a backslash belongs to the text and doesn't end it.
            if (text[i] == '"' && (i == 0 || text[i - 1] != '\\'))
                isQuoted = !isQuoted;
            // Round brackets within quotes stay, and those outside become braces, nested ones too:
            // ("a": "(b)") becomes {"a": "(b)"}.
            copy.Append(isQuoted ? text[i] : text[i] switch { '(' => '{', ')' => '}', var other => other });
        }
        json = copy.ToString();
        return true;
    }

    /// <summary>None when the text is no such JSON. The caller disposes it.</summary>
    public static JsonDocument? ParseJsonDocument(string? text)
    {
        // A list gets round brackets around it so that TryGetJsonString accepts it, and that pair
        // is cut off again: [("x": 1)] becomes {{"x": 1}} on the way and [{"x": 1}] in the end.
        string? json;
        // A list of objects is written with its own brackets.
        if (text is ['[', .., ']'] && TryGetJsonString($"({text[1..^1]})", out var inner))
            json = $"[{inner![1..^1]}]";
        else if (!TryGetJsonString(text, out json))
            return null;
        // So far only the brackets were checked. Something like (hello) fails here, and null lets
        // ParsePositionComponents go on to the comma list.
        try
        {
            return JsonDocument.Parse(json!);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>[a, b c] adds a, b and c.</summary>
    public static bool TryGetListFromString(string? text, List<string> list)
    {
        if (text is not ['[', .., ']'])
            return false;
        // Adds to what the list already holds; a caller that wants only these entries has to pass
        // an empty one.
        list.AddRange(DialogueUtility.SplitCommandText(text[1..^1], listSeparator).Select(x => x.Trim()));
        return true;
    }

    private static bool SetRect(SceneObject item, string word, string? key, string? value, Func<RectTransform, Vector2> get, SetVector set)
    {
        if (key is null || value is null || !StartsWith(key, word))
            return false;
        // An object without a rect still claims the key, but nothing changes.
        if (item.Transform is RectTransform rect)
        {
            // The parser works on three parts, so z is filled with 0 and dropped again; a third
            // part has no effect.
            var now = ParsePositionComponents(word, new(get(rect), 0), key, value);
            set(rect, new(now.X, now.Y));
        }
        return true;
    }

    private static bool StartsWith(string key, string word) => key.StartsWith(word, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Called on the word and not on the key, so that a null key simply doesn't match.
    /// </summary>
    private static bool IsWord(string? key, string word) => word.Equals(key, StringComparison.OrdinalIgnoreCase);
}
