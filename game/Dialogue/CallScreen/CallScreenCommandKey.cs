/*
 * Keeps the spelling of the CALLSCREEN command and its words in one place, together with the
 * default template key and ringtone that apply when a command gives none.
 */
namespace Nightlore;

/// <summary>
/// `CALLSCREEN INCOMING PORTRAIT=CharPerAcademy NAME=@Monsters/CharPerName CLOCK=23:55`, `CALLSCREEN OUTGOING CONNECTED`, `CALLSCREEN CLOSE`.
/// </summary>
public sealed class CallScreenCommandKey : StoryCommandKeyBase
{
    public const string OUTGOING = "OUTGOING";
    public const string INCOMING = "INCOMING";
    public const string CONNECTED = "CONNECTED";
    public const string RINGTONE = "RINGTONE";
    public const string PORTRAIT = "PORTRAIT";
    /// <summary>
    /// The word in a script is NAME, not the name of the constant.
    /// </summary>
    public const string CALLER_NAME = "NAME";
    public const string CLOCK = "CLOCK";
    public const string CLOSE = "CLOSE";
    public const string DECLINE = "DECLINE";
    public const string PULSE_SCALE = "PULSE_SCALE";
    public const string PULSE_COLOR = "PULSE_COLOR";
    public const string TEMPLATE = "Template";
    public const string DEFAULT_FRAGMENT_KEY = "@CallScreenFragment";
    public const string UsualRingtone = "phonering";

    public override string CommandName => "CALLSCREEN";

    /// <summary>
    /// Returns the same words whatever the command already holds. They are written out again here,
    /// so they must be kept equal to the constants.
    /// </summary>
    public override string WordsBehind(DialogueCommand command) =>
        "OUTGOING INCOMING CONNECTED CLOSE RINGTONE= PORTRAIT= NAME= CLOCK= DECLINE= PULSE_SCALE= PULSE_COLOR= Template=";
}
