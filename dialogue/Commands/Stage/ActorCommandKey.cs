/*
 * Holds the words of the actor command and reads the colours that its arguments carry. WordsBehind
 * picks the words to offer by the alias under which the command was written, so a new alias needs
 * an entry in Aliases and an arm there. TrySetColor tries the forms of a colour from the simplest
 * to the bracketed one, which ReadOptions parses as JSON. The result goes to a callback instead of
 * a return value, and the bool only tells whether the argument was understood.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The words with which stories bring people on stage, place them and change how they look.</summary>
public sealed class ActorCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "ACTOR";
    public const string PARAM_COMMAND_NAME = "PARAM";
    public const string ANIMATION_COMMAND_NAME = "ANIMATION";
    public const string ANIMATION_WEIGHT = "ANIMATION_WEIGHT";
    public const string COLOR_MULTIPLY = "COLOR_MULTIPLY";
    public const string COLOR_SCREEN = "COLOR_SCREEN";
    public const string EXPRESSION_COMMAND_NAME = "EXPRESSION";
    public const string POSITION_COMMAND_NAME = "POS";
    public const string POSITION_Y_COMMAND_NAME = "POS_Y";
    public const string MOVE_COMMAND_NAME = "MOVE";
    public const string MOVE_Y_COMMAND_NAME = "MOVE_Y";
    public const string CLEAR_COMMAND_NAME = "CLEAR";
    public const string ALWAYSONTOP_COMMAND_NAME = "ALWAYS_ON_TOP";
    public const string RESET_NAME = "RESET";
    public const string OFFSCREEN_NAME = "OFFSCREEN";
    public const string DESTROY_NAME = "DESTROY";
    public const string DRAW_ORDER_NAME = "DRAW_ORDER";
    public const string DRAW_ORDER_FRONT = "FRONT";
    public const string DRAW_ORDER_BACK = "BACK";
    public const string FLIPX_NAME = "FLIP_X";
    public const string FLIPY_NAME = "FLIP_Y";
    public const string FADE_IN_NAME = CommonCommandKeys.FADE_IN_NAME;
    public const string FADE_OUT_NAME = CommonCommandKeys.FADE_OUT_NAME;

    /// <summary>In seconds.</summary>
    public const float FadeDurationDefault = 0.25f;

    public override string CommandName => COMMAND_NAME;

    /// <summary>
    /// Words that can stand in place of ACTOR at the head of a command. POS, PARAM and the like are
    /// missing here because they are arguments behind ACTOR.
    /// </summary>
    public override string[] Aliases =>
        [MOVE_COMMAND_NAME, CLEAR_COMMAND_NAME, ALWAYSONTOP_COMMAND_NAME, DESTROY_NAME, MOVE_Y_COMMAND_NAME, FLIPX_NAME, FLIPY_NAME];

    /// <summary>
    /// The alias is put in capitals first, since the constants in the arms match exactly: "flip_x"
    /// finds FLIPX_NAME. CLEAR is an alias without an arm, so it gets null, as an unknown word
    /// does.
    /// </summary>
    public override string? WordsBehind(DialogueCommand command) => command.Alias.ToUpperInvariant() switch
    {
        MOVE_COMMAND_NAME => "* * * OFFSCREEN FADE_IN= FADE_OUT= WAIT=",
        MOVE_Y_COMMAND_NAME => "* TIME= EASE= FADE_IN= FADE_OUT= WAIT=",
        ALWAYSONTOP_COMMAND_NAME => "* CLEAR",
        FLIPX_NAME or FLIPY_NAME => "* true false",
        DESTROY_NAME => "* all current clear",
        COMMAND_NAME =>
            "* PARAM= ANIMATION*= COLOR= COLOR_MULTIPLY= COLOR_SCREEN= EXPRESSION= POS= POS_Y= DRAW_ORDER= FLIP_X= FLIP_Y= FADE_IN= FADE_OUT= RESET= AS= WAIT= "
            + "SEND_MESSAGE*= SET_COMPONENT_PROPERTIES=",
        _ => null,
    };

    /// <summary>CLEAR, a colour, or more in brackets, such as ("Color": "#ff8080", "Screen": true, "Filter": ["HairFront"]).</summary>
    /// <exception cref="FormatException">The brackets hold something else.</exception>
    public static bool TrySetColor(CommandArgs argument, Action<LayeredModelColorOptions> set)
    {
        // The key's ending decides between screen and multiply for CLEAR and for a plain colour. A
        // bracketed value says it with its own "Screen" property, and the key isn't consulted.
        var isScreen = argument.EndsWithKey(COLOR_SCREEN);
        if (argument.EqualsValue(CLEAR_COMMAND_NAME))
            set(new(Neutral(isScreen), isScreen, Clear: true));
        else if (argument.TryParseColor(out var color) || DialogueUtility.TryParseColor(argument.Value, out color))
            set(new(color, isScreen));
        else if (CommonCommandHandlers.TryGetJsonString(argument.Value, out var json))
            set(ReadOptions(json!));
        else
            return false;
        // By now the callback has run exactly once. When the result is false it hasn't run, and
        // when ReadOptions throws it hasn't either, because the options are built before the call.
        return true;
    }

    /// <summary>
    /// The colour that leaves a picture as it is: screening with black and multiplying with white
    /// both change nothing.
    /// </summary>
    private static Color Neutral(bool isScreen) => isScreen ? Color.Black : Color.White;

    private static LayeredModelColorOptions ReadOptions(string json)
    {
        try
        {
            // Disposed on leaving, so nothing returned may refer to it. The strings are copies and
            // the filter's list is filled before the return.
            using var document = System.Text.Json.JsonDocument.Parse(json);
            var root = document.RootElement;
            // Property names must match in case. A missing property counts as false, but one that
            // is neither true nor false throws and ends in the catch below.
            var isScreen = root.TryGetProperty("Screen", out var screen) && screen.GetBoolean();
            var clears = root.TryGetProperty("Clear", out var clear) && clear.GetBoolean();
            // A missing "Color", or a text that is no colour, falls back to the neutral one: with
            // "Screen": true that is black, otherwise white. A number in its place throws.
            var color = root.TryGetProperty("Color", out var text) && DialogueUtility.TryParseColor(text.GetString(), out var read) ? read : Neutral(isScreen);
            // Null means that no filter was given, which differs from an empty list. "Filter":
            // "HairFront" gives one name, an array gives its names with "" for a JSON null, and a
            // value of another kind gives the empty list.
            IReadOnlyList<string>? filter = !root.TryGetProperty("Filter", out var names) ? null
                : names.ValueKind == System.Text.Json.JsonValueKind.String ? [names.GetString()!]
                : names.ValueKind == System.Text.Json.JsonValueKind.Array ? [.. names.EnumerateArray().Select(static x => x.GetString() ?? "")] : [];
            return new(color, isScreen, clears, filter);
        }
        catch (Exception e) when (e is System.Text.Json.JsonException or InvalidOperationException)
        {
            // Parse throws JsonException for malformed text, and the element readers throw
            // InvalidOperationException for a wrong kind of value, also when the root is no
            // object. Both become one FormatException that shows the text, with the cause kept
            // inside.
            throw new FormatException($"An actor's colour can't be read from {json}: {e.Message}", e);
        }
    }
}
