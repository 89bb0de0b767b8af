/*
 * Turns loose words into a transition's type, target value, duration and options. Parse works on a
 * copy of the words, and its local Take removes the first word that fits a test, so the order of
 * the steps decides what a word counts as. Words that no step takes are ignored.
 */
using System.Globalization;
using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the plain words of a transition mean, in any order: <c>out left 2.5 black Falloff0.3</c>.</summary>
/// <param name="Options">None when no word sets one.</param>
public sealed record TransitionWords(string Type, float To, float Duration, IReadOnlyDictionary<string, object>? Options)
{
    public const string In = "in";
    public const string Out = "out";

    private static readonly (string Word, Vector2 Direction)[] directions =
        [("left", new(-1, 0)), ("right", new(1, 0)), ("up", new(0, 1)), ("down", new(0, -1))];

    /// <summary>The words that may come before a transition's name.</summary>
    public static string[] Known { get; } =
        [In, Out, DialogueFullScreenTransitionBase.DirectionOption, DialogueFullScreenTransitionBase.FalloffOption, "left", "right",
            "up", "down", DialogueFullScreenTransitionBase.ColorOption];

    /// <summary>Each word is read once: what was a colour is no number any more.</summary>
    public static TransitionWords Parse(IEnumerable<string> words)
    {
        var (left, options) = (words.ToList(), new Dictionary<string, object>());
        // What holds when no word says otherwise: a fade in that takes 1.
        var (type, to, duration, direction, falloff) = ("Fade", 1f, 1f, Vector2.Zero, 0f);
        if (Take(x => Is(x, In) || Is(x, Out)) is { } way)
        {
            to = Is(way, In) ? 1 : 0;
            options[In] = to == 1;
        }
        foreach (var (word, step) in directions)
        {
            // Steps add up: "left up" gives (-1, 1). "left right" gives zero, so the type is Slide
            // but no direction is set, and SlideTransition keeps the one it has.
            if (Take(x => Is(x, word)) is not null)
                (type, direction) = ("Slide", direction + step);
        }
        if (direction != Vector2.Zero)
            options[DialogueFullScreenTransitionBase.DirectionOption] = direction;

        Color color = default;
        if (Take(x => CommandArgs.TryParseColor(x.ToLowerInvariant(), out color)) is not null)
            options[DialogueFullScreenTransitionBase.ColorOption] = color;
        if (Take(x => CommandArgs.TryParseFloat(x, out _)) is { } seconds)
            duration = float.Parse(seconds, CultureInfo.InvariantCulture);
        const string soft = DialogueFullScreenTransitionBase.FalloffOption;
        // The number is joined to the word, so the word's length is cut off before parsing.
        if (Take(x => x.StartsWith(soft, StringComparison.OrdinalIgnoreCase) && CommandArgs.TryParseFloat(x[soft.Length..], out falloff)) is not null)
            options[soft] = falloff;
        return new(type, to, duration, options.Count > 0 ? options : null);

        string? Take(Predicate<string> isIt)
        {
            // FindIndex stops at the first match, so color and falloff hold what the taken word
            // gave, not what a later word would give.
            var index = left.FindIndex(isIt);
            if (index < 0)
                return null;
            var taken = left[index];
            left.RemoveAt(index);
            return taken;
        }

        static bool Is(string word, string other) => word.Equals(other, StringComparison.OrdinalIgnoreCase);
    }
}
