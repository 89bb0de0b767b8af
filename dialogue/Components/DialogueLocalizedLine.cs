using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A line of a story on its way to the player.</summary>
public sealed class DialogueLocalizedLine
{
    /// <summary>With its prefix "line:".</summary>
    public string TextID { get; set; } = "";

    /// <summary>In the player's language, as it was written.</summary>
    public string RawText { get; set; } = "";
    public string[] Substitutions { get; set; } = [];
    public string[] Metadata { get; set; } = [];

    /// <summary>What is shown: the earlier lines of its group, then the line itself.</summary>
    public StoryText Text { get; set; } = StoryText.Empty;

    public bool WasInterruptedOrDismissed { get; set; }
    public DialogueAppendedLineInfo? AppendedLineInfo { get; set; }

    /// <summary>The component that shows the line in its own way; such a line isn't kept in the log.</summary>
    public Component? CustomLineView { get; set; }

    /// <summary>The speaker's name as it is shown; "NAR" hides it.</summary>
    public string? LocalizedActorName { get; set; }
    public string? SelectedActor { get; set; }

    /// <summary>Who else speaks; "NONE" silences the line.</summary>
    public string[]? Speakers { get; set; }
    public AudioClip? Voice { get; set; }

    /// <summary>Places in <see cref="ParsedText"/> of full stops at which the typing goes on.</summary>
    public List<int> DontPauseCharactersPositions { get; set; } = [];
    public Action<AudioUnit>? OnVoiceAudioUnitCreated { get; set; }

    /// <summary>Nothing is shown for it.</summary>
    public bool SkipLine { get; set; }
    public string? NameTag { get; set; }
    public string? VoiceAddress { get; set; }

    /// <summary>A voice that several lines share.</summary>
    public bool IsVoiceHanyo { get; set; }
    public float VoiceDelay { get; set; }
    public float? VoiceVolume { get; set; }

    public string ParsedText => Text.Text;
    public bool IsAppendingLine => AppendedLineInfo is { IsAppendedLine: true };
    public bool WasAppendingLine => AppendedLineInfo is { WasAppendedLine: true };
    public string RawFullText => AppendedLineInfo?.AppendedRawText + RawText;

    /// <summary>The line's own part of <see cref="ParsedText"/>.</summary>
    public Range AppendTextRange => Math.Min(AppendedLineInfo?.AppendedParsedText.Length ?? 0, ParsedText.Length)..ParsedText.Length;
    public string LocalizedActorDisplayName => IsNameTagVisible ? LocalizedActorName ?? "" : "";
    public bool IsNameTagVisible => LocalizedActorName != DialogueScriptConstants.OverrideNameTagNAR;
    public bool DontSpeak => !IsNameTagVisible || Speakers?.Any(x => x.Equals("NONE", StringComparison.OrdinalIgnoreCase)) == true;

    public AudioUnit? VoiceAudioUnit
    {
        get;
        set
        {
            field = value;
            if (value is not null)
                OnVoiceAudioUnitCreated?.Invoke(value);
        }
    }

    /// <summary>Calls at once when the voice sounds already.</summary>
    public void OnVoiceAudioUnitCreatedEvent(Action<AudioUnit> listener)
    {
        OnVoiceAudioUnitCreated += listener;
        if (VoiceAudioUnit is { } voice)
            listener(voice);
    }

    public bool ApplyNameToText(Label? label) => label != null && this.TrySetVisibleActorNameToText(label);

    public bool ApplyLineToText(Label? label)
    {
        if (label == null)
            return false;
        label.Text = ParsedText;
        return true;
    }

    /// <summary>Of a group of lines only the last is kept, under the first one's id: going back there shows all of them again.</summary>
    public DialogueLOG? GetDialogueLOG()
    {
        if (CustomLineView is not null || SkipLine || IsAppendingLine)
            return null;
        return new()
        {
            ID = AppendedLineInfo?.AppendedInfo is [var first, ..] ? first.ID : TextID,
            LocalizedText = ParsedText,
            LocalizedActorDisplayName = LocalizedActorDisplayName,
            NameTag = NameTag,
            Voice = Voice,
            VoiceDelay = VoiceDelay,
            VoiceVolume = VoiceVolume,
        };
    }
}

/// <summary>The lines to which a line is appended.</summary>
public sealed class DialogueAppendedLineInfo
{
    public string AppendedRawText { get; set; } = "";
    public string AppendedParsedText { get; set; } = "";
    public List<Entry> AppendedInfo { get; } = [];

    /// <summary>The next line is appended to this one.</summary>
    public bool IsAppendedLine { get; set; }

    /// <summary>This line is appended to the one before.</summary>
    public bool WasAppendedLine { get; set; }

    public readonly record struct Entry(string ID, Range RawTextRange, Range ParsedTextRange);
}

/// <summary>One entry of the backlog.</summary>
public sealed class DialogueLOG
{
    public string ID { get; set; } = "";
    public string? NameTag { get; set; }

    /// <summary>Not a line, but what the reader chose there.</summary>
    public bool IsChoice { get; set; }
    public AudioClip? Voice { get; set; }
    public string LocalizedActorDisplayName { get; set; } = "";
    public string LocalizedText { get; set; } = "";
    public float VoiceDelay { get; set; }
    public float? VoiceVolume { get; set; }
}

public static class LocalizedLineExtension
{
    public static string? GetActorName(this DialogueLocalizedLine? line) => line?.SelectedActor;

    public static string GetLocalizedActorName(this DialogueLocalizedLine? line) => line?.LocalizedActorName ?? "";

    public static bool HasVisibleActorName(this DialogueLocalizedLine? line) => line.GetLocalizedActorName() != DialogueScriptConstants.OverrideNameTagNAR;

    /// <summary>Tells whether there is a name to show, also when there is no label for it.</summary>
    public static bool TrySetVisibleActorNameToText(this DialogueLocalizedLine? line, Label? label)
    {
        var isVisible = line.HasVisibleActorName();
        if (label != null)
            label.Text = isVisible ? line.GetLocalizedActorName() : "";
        return isVisible;
    }
}

public static class DialogueScriptConstants
{
    public const string OnDialogueLineStartedKey = "OnDialogueLineStarted";
    public const string OnDialogueLineEndedKey = "OnDialogueLineEnded";
    public const string CommandName_Voice = "voice";
    public const string CommandName_Face = "face";
    public const string CommandName_Pose = "pose";
    public const string CommandName_Speakers = "speakers";
    public const string CommandName_BGM = "bgm";
    public const string CommandName_SFX = "sfx";

    /// <summary>Narration: no name is shown.</summary>
    public const string OverrideNameTagNAR = "NAR";

    /// <summary>A line of this text alone shows nothing.</summary>
    public const string LineSKIPToken = "(NOTEXT)";

    /// <summary>String tables do without it.</summary>
    public const string LinePrefixKey = "line:";

    /// <summary>Words in whose place the player's first name is shown.</summary>
    public static readonly string[] SPECIAL_PLAYER_NAME_SUBSTITUTION = ["FirstName", "【名前】"];
}
