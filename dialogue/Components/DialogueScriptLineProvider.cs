using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds the texts of a story's lines: in the player's language, or as they were written.</summary>
public sealed class DialogueScriptLineProvider : Component
{
    private const string UnknownName = "??";
    internal const string NotTranslatedTag = "dontlocalize";

    /// <summary>The stories that were played here before. The log leads back into them.</summary>
    private readonly List<StoryProgram> told = [];
    private IEngineLocalization localization = null!;
    private IPlayerNameInputHandler playerNameHandler = null!;

    public DialogueScriptPresenterBase? Presenter { get; set; }

    public StoryProgram? Program
    {
        get;
        set
        {
            field = value;
            if (value is not null && !told.Contains(value))
                told.Add(value);
        }
    }

    public StoryEventResources? Resources => Presenter.Live()?.ResourcesOrNone;
    public bool LinesAvailable => true;
    public string LocaleCode => localization.GetSelectedLocaleCode();

    public string PlayerFirstName => playerNameHandler.GetPlayerFirstName() is { Length: > 0 } name ? name : UnknownName;

    [Inject]
    public void Constructor(IEngineLocalization localization, IPlayerNameInputHandler playerNameHandler) =>
        (this.localization, this.playerNameHandler) = (localization, playerNameHandler);

    public DialogueLocalizedLine GetLocalizedLine(string id, string[] substitutions)
    {
        var own = Program?.FindLine(id) ?? told.Select(x => x.FindLine(id)).FirstOrDefault(static x => x is not null);
        var tags = own?.Tags ?? [];
        var text = GetLocalizedString(TrimLinePrefix(id)!);
        if (text is null
            && (Presenter.Live()?.Headers?.UseScriptText == true || tags.Any(x => x.Contains(NotTranslatedTag, StringComparison.OrdinalIgnoreCase))))
        {
            text = own?.Text;
        }
        text = MarkPlayerName(text ?? "");
        return new()
        {
            TextID = id,
            RawText = text,
            Substitutions = substitutions,
            Metadata = tags,
            SkipLine = text.Trim().Equals(DialogueScriptConstants.LineSKIPToken, StringComparison.OrdinalIgnoreCase),
        };
    }

    /// <summary>None when no table of the story has the key.</summary>
    public string? GetLocalizedString(string key) => TryGetLocalizedString(key, out var text) ? text : null;

    public bool TryGetLocalizedString(string key, out string? text) => TryGetLocalizedStringAndEntry(key, out text, out _);

    public bool TryGetLocalizedStringAndEntry(string key, out string? text, out StoryStringEntry entry)
    {
        (text, entry) = (null, default);
        if (Resources?.TryGetLocalizedEntry(key, out entry) != true)
            return false;
        text = Resources.GetLocalizedString(entry);
        return true;
    }

    /// <summary>Reads a line's marks and puts its values and the player's name in, as plain text.</summary>
    public StoryText Parse(string text, string[] substitutions)
    {
        try
        {
            return StoryMarkup.Parse(text, substitutions, PlayerFirstName);
        }
        catch (FormatException e)
        {
            Presenter.Live()?.LogWarning($"Failed to parse markup in \"{text}\": {e.Message}");
            return StoryMarkup.Plain(text, substitutions, PlayerFirstName);
        }
    }

    /// <summary>For texts that go to a label without being parsed, such as names of speakers.</summary>
    public string? ApplyPlayerNameSubstitution(string? text) =>
        string.IsNullOrEmpty(text) ? text : MarkPlayerName(text).Replace(StoryMarkup.PlayerName.ToString(), TextMarkup.Escape(PlayerFirstName));

    public static string? TrimLinePrefix(string? id) =>
        id?.StartsWith(DialogueScriptConstants.LinePrefixKey, StringComparison.Ordinal) == true ? id[DialogueScriptConstants.LinePrefixKey.Length..] : id;

    /// <summary>The name itself comes in when all marks are read: whatever a player is called, it changes no line.</summary>
    private static string MarkPlayerName(string text)
    {
        foreach (var token in DialogueScriptConstants.SPECIAL_PLAYER_NAME_SUBSTITUTION)
            text = text.Replace(token, StoryMarkup.PlayerName.ToString());
        return text;
    }
}
