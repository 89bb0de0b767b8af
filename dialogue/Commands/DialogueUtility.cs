using System.Text;
using System.Text.RegularExpressions;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Reads command lines, and the short forms in which they write places and colours. No text makes it fail.</summary>
public static partial class DialogueUtility
{
    /// <summary>A line that starts with "#" names a text, which takes its place.</summary>
    public static string LocalizeCommand(string text, StoryEventResources? resources) =>
        text.StartsWith('#') && resources is not null && resources.TryGetLocalizedEntry(text[1..], out var entry)
            ? resources.GetLocalizedString(entry) ?? text : text;

    public static bool TryCreateCommand(string text, out DialogueCommand command)
    {
        var isCommand = SplitCommand(text, out var word, out var args);
        command = isCommand ? new(word!, word!, args!) : default;
        return isCommand;
    }

    public static bool SplitCommand(string text, out string? word, out List<CommandArgs>? args)
    {
        (word, args) = (null, null);
        var tokens = SplitCommandText(text);
        if (tokens.Count == 0)
            return false;
        word = tokens[0];
        tokens.RemoveAt(0);
        args = GetParams(tokens);
        return true;
    }

    /// <summary>Splits a text at blanks, except in quotes and brackets. Quotes are removed, brackets stay.</summary>
    public static List<string> SplitCommandText(string text, char[]? separators = null)
    {
        text = text.Normalize();
        var tokens = new List<string>();
        var token = new StringBuilder();
        for (var i = 0; i < text.Length; i++)
        {
            var letter = text[i];
            if (char.IsWhiteSpace(letter) || separators?.Contains(letter) == true)
            {
                if (token.Length > 0)
                    Emit();
            }
            else if (letter == '"')
            {
                i = ReadQuoted(text, i + 1, token);
                Emit();
            }
            else if (letter is '(' or '[' or '{')
            {
                i = ReadBlock(text, i, token);
                Emit();
            }
            else
            {
                token.Append(letter);
            }
        }
        if (token.Length > 0)
            Emit();
        return tokens;

        void Emit()
        {
            tokens.Add(token.ToString());
            token.Clear();
        }
    }

    /// <summary>Brings K = V, K= V and K =V together as K=V.</summary>
    public static void SanitizePairTokens(List<string> tokens)
    {
        for (var i = 0; i < tokens.Count; i++)
        {
            var token = tokens[i];
            var hasNext = i + 1 < tokens.Count;
            if (token == "=")
            {
                if (i > 0 && hasNext)
                {
                    tokens[i - 1] += "=" + tokens[i + 1];
                    tokens.RemoveAt(i + 1);
                }
                tokens.RemoveAt(i--);
            }
            else if (token.EndsWith('=') && !token.StartsWith('='))
            {
                if (!hasNext)
                    continue;
                tokens[i] += tokens[i + 1];
                tokens.RemoveAt(i + 1);
            }
            else if (token.StartsWith('=') && i > 0)
            {
                tokens[i - 1] += token;
                tokens.RemoveAt(i--);
            }
        }
    }

    public static List<CommandArgs> GetParams(List<string> tokens)
    {
        SanitizePairTokens(tokens);
        var args = new List<CommandArgs>(tokens.Count);
        for (var i = 0; i < tokens.Count; i++)
        {
            if (tokens[i] != ",")
            {
                var (key, value, separator) = GetParamPair(tokens[i]);
                args.Add(new(key, value, separator));
            }
            else if (i > 0 && i < tokens.Count - 1 && args.Count > 0)
            {
                args[^1] = args[^1] with { Seperator = true };
            }
        }
        if (args.Count > 0)
            args[^1] = args[^1] with { Seperator = true };
        return args;
    }

    public static (string? Key, string Value, bool Separator) GetParamPair(string token)
    {
        var separator = token.EndsWith(',');
        if (separator)
            token = token.TrimEnd(',');
        var (key, value) = ParameterSplit(token);
        if (key is null)
            return (null, token, separator);
        if (!separator && key.EndsWith(','))
            (key, separator) = (key.TrimEnd(','), true);
        return (key, value!, separator);
    }

    public static (string? Key, string? Value) ParameterSplit(string text) =>
        text.IndexOf('=') is var sign and >= 0 ? (text[..sign], text[(sign + 1)..]) : (null, null);

    /// <summary>"hsv(h, s, v)", or a colour as in a web page, with or without its #.</summary>
    public static bool TryParseColor(string? text, out Color color)
    {
        color = Color.Clear;
        if (string.IsNullOrEmpty(text))
            return false;
        if (text.StartsWith("hsv", StringComparison.OrdinalIgnoreCase)
            && text[3..].Split(',') is [var hue, var saturation, var value]
            && CommandArgs.TryParseFloat(hue.Replace("(", ""), out var h)
            && CommandArgs.TryParseFloat(saturation, out var s)
            && CommandArgs.TryParseFloat(value.Replace(")", ""), out var v))
        {
            color = StoryColors.FromHsv(h, s, v);
            return true;
        }
        return StoryColors.TryParse(text, out color) || StoryColors.TryParse("#" + text, out color);
    }

    /// <summary>Such as "right-0.25@1.2", "closeup" or "Lefthide".</summary>
    public static DialogueObjectPosition ParsePositionFromShortString(string? text) =>
        string.IsNullOrEmpty(text) ? DialogueObjectPosition.Default : ReadPosition(text).Position;

    /// <summary>Finds a slot name that doesn't exist; actors sent there stand in the middle.</summary>
    public static string? FindUnknownSlot(string? text) =>
        !string.IsNullOrEmpty(text) && ReadPosition(text) is { Position.IsCloseUp: false, Slot: { Length: > 0 } slot } && SlotOf(slot) is null ? slot : null;

    /// <summary>The number behind "@", else 1, and the text with or without it.</summary>
    public static (float Scale, string Text) ParsePositionScale(string text, bool removeScale)
    {
        var sign = text.IndexOf('@');
        if (sign < 0)
            return (1, text);
        var end = sign + 1;
        while (end < text.Length && (char.IsAsciiDigit(text[end]) || text[end] == '.'))
            end++;
        return (CommandArgs.ParseFloatDefault(text[(sign + 1)..end], 1), removeScale ? text.Remove(sign, end - sign) : text);
    }

    /// <summary>Where the first number starts and ends, or -1 and -1.</summary>
    public static (int Start, int End) FindRangeOfNumeric(string text) =>
        Number().Match(text) is { Success: true } match ? (match.Index, match.Index + match.Length) : (-1, -1);

    public static bool ParsePositionShouldClearOthers(string? text) => text?.Contains("clear", StringComparison.OrdinalIgnoreCase) == true;

    /// <summary>A place, then perhaps seconds, then perhaps easings.</summary>
    public static DialogueObjectMovement ParseMovementFromParameters(List<CommandArgs> args)
    {
        var next = 0;
        var destination = args.Count > 0 ? ParsePositionFromShortString(args[next++].Value) : DialogueObjectPosition.Default;
        var duration = 1f;
        if (next < args.Count && args[next].TryParseFloat(out var seconds) && seconds >= 0)
            (duration, next) = (seconds, next + 1);

        var easings = new List<Maths.Easing.EasingFunction>();
        if (next < args.Count && args[next].Value is { } names)
            Maths.Easing.ParseEasingFunctionsFromStringList(names, easings);
        return new() { Destination = destination, Duration = duration, Easing = easings };
    }

    private static (DialogueObjectPosition Position, string Slot) ReadPosition(string text)
    {
        var (scale, rest) = ParsePositionScale(text, removeScale: true);
        var position = DialogueObjectPosition.Default with
        {
            Scale = scale,
            IsCloseUp = rest.Contains("closeup", StringComparison.OrdinalIgnoreCase),
            Cleared = rest.Contains("hide", StringComparison.OrdinalIgnoreCase),
        };
        foreach (var word in (string[])["closeup", "hide", "clear"])
            rest = rest.Replace(word, "", StringComparison.OrdinalIgnoreCase);

        var (start, end) = FindRangeOfNumeric(rest);
        if (start >= 0)
        {
            position = position with { Offset = CommandArgs.ParseFloatDefault(rest[start..end], 0) };
            rest = rest[..start];
        }
        return (!position.IsCloseUp && SlotOf(rest) is { } slot ? position with { Slot = slot } : position, rest);
    }

    /// <returns>The place of the closing quote, or the end.</returns>
    private static int ReadQuoted(string text, int from, StringBuilder into)
    {
        var i = from;
        for (; i < text.Length && text[i] != '"'; i++)
            i = ReadEscaped(text, i, into);
        return i;
    }

    /// <summary>Only brackets of the same kind nest.</summary>
    private static int ReadBlock(string text, int from, StringBuilder into)
    {
        var open = text[from];
        var close = open switch { '(' => ')', '[' => ']', _ => '}' };
        var depth = 0;
        for (var i = from; i < text.Length; i++)
        {
            depth += text[i] == open ? 1 : text[i] == close ? -1 : 0;
            i = ReadEscaped(text, i, into);
            if (depth == 0)
                return i;
        }
        return text.Length;
    }

    /// <summary>A backslash protects another one, or a quote.</summary>
    private static int ReadEscaped(string text, int at, StringBuilder into)
    {
        if (text[at] == '\\' && at + 1 < text.Length && text[at + 1] is '\\' or '"')
            at++;
        into.Append(text[at]);
        return at;
    }

    private static DialoguePositionSlot? SlotOf(string name) =>
        Enum.GetValues<DialoguePositionSlot>().Where(x => x.ToString().Equals(name, StringComparison.OrdinalIgnoreCase))
            .Cast<DialoguePositionSlot?>().FirstOrDefault();

    [GeneratedRegex(@"[-+]?(\d+(\.\d*)?|\.\d+)([eE][-+]?\d+)?", RegexOptions.CultureInvariant)]
    private static partial Regex Number();
}
