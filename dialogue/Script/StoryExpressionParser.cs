/*
 * Turns the source text of an expression into a tree of StoryExpression nodes by recursive
 * descent. The constructor cuts the whole text into tokens first; then ReadLevel, ReadSigned and
 * ReadSingle call each other, sharing the position in the token list, which only moves forward.
 * ParseTemplate runs a separate Parse for each bracketed part of a text. Types aren't checked
 * here: that comes later, through Infer and Expect on the finished tree.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Nightlore;

/// <summary>Reads expressions: or, and, not, comparisons, + - * / %, functions, variables with $, numbers, "texts", true and false.</summary>
internal sealed partial class StoryExpressionParser
{
    /// <summary>
    /// Loosest binding first. The index is the argument of ReadLevel, and ReadSigned counts on 2
    /// being the comparisons.
    /// </summary>
    private static readonly string[][] levels = [["or"], ["and"], ["==", "!=", "<=", ">=", "<", ">"], ["+", "-"], ["*", "/", "%"]];

    private readonly List<string> tokens = [];
    private int at;

    private StoryExpressionParser(string text)
    {
        var end = 0;
        foreach (Match match in Token().Matches(text))
        {
            // Matches silently skips what fits no token, so the gap before each match must be
            // blank: in "$a # 2" the "#" turns up here.
            if (text[end..match.Index].Trim() is { Length: > 0 } strange)
                throw new StorySyntaxException(strange, $"'{strange}' can't be read here");
            tokens.Add(match.Value);
            end = match.Index + match.Length;
        }
        if (text[end..].Trim() is { Length: > 0 } rest)
            throw new StorySyntaxException(rest, $"'{rest}' can't be read here");
    }

    private string? Next => at < tokens.Count ? tokens[at] : null;

    /// <exception cref="FormatException">Tells what is wrong.</exception>
    public static StoryExpression Parse(string text)
    {
        var parser = new StoryExpressionParser(text);
        var expression = parser.ReadLevel(0);
        // ReadLevel stops at the first token it can't use, so "1 2" gives 1 and leaves "2" to be
        // reported.
        return parser.Next is { } rest ? throw new StorySyntaxException(rest, $"'{rest}' is too much in '{text.Trim()}'") : expression;
    }

    /// <summary>A text with {expressions} in it.</summary>
    public static StoryTemplate ParseTemplate(string text)
    {
        // There is one more text than values, even if some are empty, because Fill puts texts[i +
        // 1] after value i.
        var (texts, values) = (new List<string>(), new List<StoryExpression>());
        var end = 0;
        foreach (Match match in Inserted().Matches(text))
        {
            texts.Add(text[end..match.Index]);
            values.Add(Parse(match.Groups[1].Value));
            end = match.Index + match.Length;
        }
        texts.Add(text[end..]);
        if (texts.Find(static x => x.IndexOfAny(['{', '}']) >= 0) is { } open)
            throw new StorySyntaxException(open.Trim(), $"'{open.Trim()}' has a bracket without its other half; a value is written {{$Name}}");
        return new([.. texts], [.. values]);
    }

    private StoryExpression ReadLevel(int level)
    {
        if (level == levels.Length)
            return ReadSigned();
        var left = ReadLevel(level + 1);
        // The loop groups from the left: 10 - 2 - 3 becomes (10 - 2) - 3, which is 5.
        while (Next is { } sign && levels[level].Contains(sign))
        {
            at++;
            left = new BinaryExpression(sign, left, ReadLevel(level + 1));
        }
        return left;
    }

    private StoryExpression ReadSigned()
    {
        if (Next is not ("-" or "not"))
            return ReadSingle();
        // A minus takes only the next single value, so -2 * 3 is (-2) * 3.
        var sign = tokens[at++];
        // "not" takes a whole comparison: not $Nights > 3.
        return new UnaryExpression(sign, sign == "not" ? ReadLevel(2) : ReadSigned());
    }

    private StoryExpression ReadSingle()
    {
        var token = Next ?? throw new FormatException("something is missing at the end");
        at++;
        if (token == "(")
        {
            var inner = ReadLevel(0);
            Take(")");
            return inner;
        }
        // Only \" is unescaped; other backslash pairs stay as written.
        if (token[0] == '"')
            return new LiteralExpression(StoryValue.Of(token[1..^1].Replace("\\\"", "\"")));
        if (token[0] == '$')
            return new VariableExpression(token);
        if (float.TryParse(token, NumberStyles.Float, CultureInfo.InvariantCulture, out var number))
            return new LiteralExpression(StoryValue.Of(number));
        if (token is "true" or "false")
            return new LiteralExpression(StoryValue.Of(token == "true"));
        if (char.IsLetter(token[0]) && Next == "(")
            return new FunctionExpression(token, ReadArguments());
        throw new StorySyntaxException(token,
            char.IsLetter(token[0]) ? $"'{token}' is no value; a variable is written ${token}, a text \"{token}\"" : $"'{token}' can't stand here");
    }

    private StoryExpression[] ReadArguments()
    {
        var arguments = new List<StoryExpression>();
        Take("(");
        // At the end of the tokens ReadLevel throws, so a missing bracket can't loop forever.
        while (Next != ")")
        {
            arguments.Add(ReadLevel(0));
            if (Next != ")")
                Take(",");
        }
        Take(")");
        return [.. arguments];
    }

    private void Take(string token)
    {
        if (Next != token)
            throw new FormatException($"'{token}' is missing{(Next is null ? " at the end" : $" before '{Next}'")}");
        at++;
    }

    /// <summary>
    /// The first alternative that fits wins, so "&lt;=" must stand before the single "&lt;".
    /// Numbers carry no sign, which keeps 3-2 a subtraction.
    /// </summary>
    [GeneratedRegex("""\$[A-Za-z_][A-Za-z0-9_.]*|"(?:[^"\\]|\\.)*"|\d+(?:\.\d+)?|[A-Za-z_][A-Za-z0-9_]*|==|!=|<=|>=|[-+*/%<>(),]""")]
    private static partial Regex Token();

    [GeneratedRegex(@"\{([^{}]+)\}")]
    private static partial Regex Inserted();
}
