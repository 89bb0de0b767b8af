/*
 * Defines the words with which a script calls and shapes its music, effects and voices. The
 * handlers and loaders read commands through these constants, and WordsBehind lists the same words
 * for each command, so a new word belongs in both places. In those lists a word with = behind it
 * is read for its value, while the bare ones only count by being there.
 */
namespace Nightlore;

/// <summary><c>BGM Home FADE=2</c>, <c>BGM Home STOP</c>: the music.</summary>
public sealed class BGMCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "BGM";
    public const string BGM_IntroParamPrefix = "INTRO";
    public const string BGM_OutroParamPrefix = "OUTRO";
    public const string BGM_FadeParamPrefix = "FADE";
    public const string BGM_FadeOutParamPrefix = "FADEOUT";
    public const string BGM_STOP_NAME = "STOP";
    public const string BGM_CROSSFADE_PARAM = "CROSSFADE";
    public const string BGM_DELAY_PARAM = "DELAY";
    public const string BGM_REPEAT_PARAM = "REPEAT";
    public const string OverrideRelativeVolume = "VOLUME";
    public const string RESUME_EXISTING = "RESUME_EXISTING";

    public override string CommandName => COMMAND_NAME;

    /// <summary>
    /// CROSSFADE and RESUME_EXISTING take a value because the handler assumes true without them: it
    /// takes CROSSFADE=false to turn one off.
    /// </summary>
    public override string WordsBehind(DialogueCommand command) => "* STOP INTRO= OUTRO= FADE= FADEOUT= CROSSFADE= DELAY= REPEAT= VOLUME= RESUME_EXISTING=";
}

/// <summary><c>SFX Bell</c>, <c>SFX Rain LOOP IN=1</c>, <c>SFX Rain STOP OUT=2</c>: one sound, or one that goes on.</summary>
public sealed class SFXCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "SFX";
    public const string FADEIN = "IN";
    public const string FADEOUT = "OUT";
    public const string LOOP = "LOOP";
    public const string REPEAT = "REPEAT";
    public const string STOP = "STOP";
    public const string INTRO = "INTRO";
    public const string OUTRO = "OUTRO";
    public const string DELAY = "DELAY";
    public const string RESUME_EXISTING = "RESUME_EXISTING";
    public const string OVERRIDE_VOLUME = "VOLUME";

    public override string CommandName => COMMAND_NAME;

    public override string WordsBehind(DialogueCommand command) => "* LOOP STOP RESUME_EXISTING IN= OUT= REPEAT= INTRO= OUTRO= DELAY= VOLUME=";

    /// <summary>
    /// "SFX Bell" is over at once. "SFX Rain LOOP" and "SFX Rain STOP OUT=2" are not, as either
    /// word is enough to rule it out.
    /// </summary>
    public override bool IsOverAtOnce(DialogueCommand command) => !command.ContainsKV(LOOP) && !command.ContainsKV(STOP);
}

/// <summary><c>VOICE a12 VOLUME=0.8</c>: what the next line sounds like. <c>OVERRIDESPEAKER Wes Emi</c>: who moves their mouth.</summary>
public sealed class VoiceCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "VOICE";
    public const string OVERRIDE_SPEAKER_COMMAND_NAME = "OVERRIDESPEAKER";
    public const string HANYO = "HANYO";
    public const string DELAY = "DELAY";
    public const string OVERRIDE_VOLUME = "VOLUME";

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases => [OVERRIDE_SPEAKER_COMMAND_NAME];

    /// <summary>
    /// What follows OVERRIDESPEAKER is a list of names, so there are no words to offer and the
    /// result is null.
    /// </summary>
    public override string? WordsBehind(DialogueCommand command) => command.EqualsAliasName(COMMAND_NAME) ? "* HANYO DELAY= VOLUME=" : null;
}
