/*
 * Chooses which text box shows the lines and keeps the boxes ready. CreateSubLines must run first:
 * it sets up the default box and registers the others by key; GetOrCreateTextTheme later adds
 * boxes copied from loaded templates. A change during play goes through SetCurrentSubLine, which
 * ends the old box and hands this view to the new one, while a restored snapshot switches with the
 * immediate calls instead. The remaining methods show or hide the controls and fade the cover over
 * the screen.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialogueScriptPlaybackLineView
{
    private const string DefaultTheme = "Default";

    private readonly Dictionary<string, DialogueSubLineBase> subLineInstances = new(StringComparer.OrdinalIgnoreCase);
    private DialogueSubLineBase? m_CurrentSubLine;

    /// <summary>
    /// The default box stands in whenever the field holds no live box, so callers need no null
    /// check.
    /// </summary>
    public DialogueSubLineBase CurrentSubLine => m_CurrentSubLine.Live() ?? m_DefaultSubLine;
    public bool CurrentSublineIsDefault => ReferenceEquals(CurrentSubLine, m_DefaultSubLine);
    public string DefaultSubLineName => m_DefaultSubLineName;

    /// <summary>Known before the view is awake, too.</summary>
    internal IEnumerable<string> ThemeNames =>
        (m_SublineContent?.Children ?? []).Where(static x => x.SceneObject.GetComponent<DialogueSubLineBase>() is not null)
            .Select(static x => x.SceneObject.Name).Append(DefaultTheme).Append("clear");

    /// <summary>Empty for the usual one, which types.</summary>
    public string TextEffect { get => textEffect.Value ?? ""; private set => textEffect.Value = value; }
    public bool IsTextEffectNone => TextEffect.Equals("none", StringComparison.OrdinalIgnoreCase);
    public bool IsTextEffectDefault => TextEffect.Length == 0;

    public bool IsUIControlsVisible => m_UIContainer is { Alpha: > 0 };

    /// <summary>
    /// The listed words are matched in any case and stored as an empty string, so Typewriter brings
    /// the typing back; another effect is kept as written.
    /// </summary>
    public void SetTextEffect(string? effect) =>
        TextEffect = effect?.ToLowerInvariant() is null or "" or "default" or "reset" or "typewriter" ? "" : effect;

    /// <summary>Text boxes have one size: it is the theme's.</summary>
    public void SetTextSizeScale(float scale) => _ = scale;

    public bool TryGetSubLineInstance(string? name, out DialogueSubLineBase theme)
    {
        // Set before the checks, so that even a failed search hands back the default box;
        // SetSubLineBySnapshot relies on this and ignores the result.
        theme = m_DefaultSubLine;
        if (IsDefaultName(name))
            return true;
        if (!subLineInstances.TryGetValue(name!, out var found) || found == null)
            return false;
        theme = found;
        return true;
    }

    public bool TryGetTitleCard(string? name, out DialogueTextTitle? title)
    {
        title = name is not null && subLineInstances.GetValueOrDefault(name) is DialogueTextTitle card ? card : null;
        return title is not null;
    }

    /// <returns>Whether it is another one than before.</returns>
    public bool SetCurrentSubLine(DialogueSubLineBase? theme, bool forceReset)
    {
        theme ??= m_DefaultSubLine;
        var isOther = !ReferenceEquals(theme, m_CurrentSubLine);
        if (isOther)
        {
            if (m_CurrentSubLine != null)
                m_CurrentSubLine.EndView(new() { Reset = true });
            m_CurrentSubLine = theme;
            theme.InitializeController(this);
        }
        // Applies also when the theme stays the same, which lets DialogueStarted reset a default
        // box that is already current.
        if (forceReset)
            theme.ResetView();
        return isOther;
    }

    public bool SetDefaultSubLine(bool forceReset) => SetCurrentSubLine(null, forceReset);

    public void ClearSubLineIfActive(DialogueSubLineBase theme, bool forceReset)
    {
        if (ReferenceEquals(theme, m_CurrentSubLine))
            SetDefaultSubLine(forceReset);
    }

    public void EndLineView(SubLineContextBase? context) => CurrentSubLine.EndView(context);

    /// <summary>One of the screen's own, or one that the story brought along as a template.</summary>
    public DialogueSubLineBase? GetOrCreateTextTheme(string? name)
    {
        if (string.Equals(name, "clear", StringComparison.OrdinalIgnoreCase) || TryGetSubLineInstance(name, out var known) && known == m_DefaultSubLine)
            return m_DefaultSubLine;
        if (TryGetSubLineInstance(name, out known))
            return known;
        // Nothing is loaded here: the template must already be among the resources. LoadTextStyle
        // loads it beforehand when it is given an address.
        if (!IsConnected || m_SublineContent is null || !Resources.TryGetAsset<SceneObject>(name!, out var template) || template is null)
            return null;

        var made = ObjectCopier.Copy(template, m_SublineContent);
        // ThemeNames lists boxes by object name, so the copy takes the asked name instead of its
        // template's.
        made.Name = name!;
        if (made.GetComponent<DialogueSubLineBase>() is not { } theme)
        {
            Engine.Log.Error(
                $"The text style '{name}' has no text box at its root: its template needs a {nameof(StoryChatSubLineView)} or a {nameof(DialogueTextTitle)}.");
            made.Destroy();
            return null;
        }
        Register(theme);
        return theme;
    }

    public IEnumerator LoadTextStyle(string key, string? address)
    {
        // Without an address the style has to be registered or loaded already; if neither holds,
        // the current box stays.
        if (!string.IsNullOrEmpty(address))
            yield return Resources.LoadSingleMissingAssetRoutine(key, address, typeof(SceneObject));
        if (GetOrCreateTextTheme(key) is not { } theme)
            yield break;
        SetCurrentSubLine(theme, forceReset: false);
        yield return theme.BeginViewRoutine(null);
    }

    public IEnumerator SetActiveTextBox(bool show, float durationScale)
    {
        cancellation.Cancel();
        var context = new SubLineContextBase { Forced = true, DurationScale = durationScale };
        // Held in a local because the current box can change while EndView runs; the text is
        // cleared from the box that was hidden, and only once it has gone.
        var theme = CurrentSubLine;
        if (show)
        {
            yield return theme.BeginViewRoutine(context);
            yield break;
        }
        yield return theme.EndView(context);
        theme.ClearAllText();
    }

    public void ClearText() => CurrentSubLine.ClearLine();

    public void ClearName() => CurrentSubLine.ClearName();

    public void ShowTextImmediately(DialogueLocalizedLine line)
    {
        if (CurrentSubLine.IsViewHidden)
            CurrentSubLine.BeginImmediately();
        CurrentSubLine.PresentLineImmediately(line);
    }

    public void ShowUIContainer() => SetUIControlsActive(true);

    public void HideUIContainer() => SetUIControlsActive(false);

    public void ShowUIControls(bool show) => SetUIControlsActive(show);

    public void SetUIControlsActive(bool enable)
    {
        if (m_UIContainer == null)
            return;
        // A fade still running would go on writing the alpha after the values set below.
        this.StopAndNullRoutine(ref showUIRoutine);
        m_UIContainer.Alpha = enable ? 1 : 0;
        m_UIContainer.Interactable = enable;
    }

    public void ShowUIContainerAnimated(bool enable)
    {
        if (m_UIContainer != null)
            this.StartRoutine(FadeControls(m_UIContainer, enable), ref showUIRoutine);
    }

    /// <summary>Cancels the running fade of the cover when the next one begins.</summary>
    private readonly LatestTask covering = new();

    public async Task CoverAsync(bool cover, float seconds)
    {
        if (m_GlobalCover is not { } group || group == null)
            return;
        var fade = covering.Begin(DestroyToken);
        // Input is blocked for the whole fade, in both directions, and released at the end only if
        // the cover goes away.
        group.BlocksRaycasts = true;
        group.SceneObject.SetActive(true);
        group.Enabled = true;
        // Starts at the present alpha, so a fade that replaces another at 0.4 goes on from 0.4
        // without a jump.
        await Animations.FadeVisualElementAsync(group, group.Alpha, cover ? 1 : 0, seconds, token: fade);
        // The next fade decides whether the cover stays.
        if (fade.IsCancellationRequested || group == null)
            return;
        group.BlocksRaycasts = cover;
        group.SceneObject.SetActive(cover);
    }

    public void SetSubLineBySnapshot(string? name, bool began)
    {
        TryGetSubLineInstance(name, out var theme);
        // The switch mirrors SetCurrentSubLine but ends the old box with EndImmediately. The begun
        // or ended state is then applied even to a box that was already current.
        if (!ReferenceEquals(theme, m_CurrentSubLine))
        {
            if (m_CurrentSubLine != null)
                m_CurrentSubLine.EndImmediately();
            m_CurrentSubLine = theme;
            theme.InitializeController(this);
        }
        if (began)
            theme.BeginImmediately();
        else
            theme.EndImmediately();
    }

    private static IEnumerator FadeControls(CanvasGroup controls, bool enable)
    {
        // Off during the fade in either direction; the controls react again only after a full fade
        // in.
        controls.Interactable = false;
        yield return RoutineAnimations.SimpleCanvasGroupFade(controls, controls.Alpha, enable ? 1 : 0, ControlsFade);
        controls.Interactable = enable;
    }

    /// <summary>
    /// Default stands for whichever box holds the default's place, so it keeps working after
    /// OnInitialized has put another one there.
    /// </summary>
    private bool IsDefaultName(string? name) =>
        string.IsNullOrEmpty(name)
        || name.Equals(m_DefaultSubLineName, StringComparison.OrdinalIgnoreCase)
        || name.Equals(DefaultTheme, StringComparison.OrdinalIgnoreCase);

    private void CreateSubLines()
    {
        m_DefaultSubLine.SceneObject.SetActive(true);
        m_DefaultSubLine.InitializeController(this);
        m_DefaultSubLine.ResetView();
        // Without a content transform the count is null, the comparison is false and the loop does
        // not run.
        for (var i = 0; i < m_SublineContent?.ChildCount; i++)
        {
            if (m_SublineContent.GetChild(i).SceneObject.GetComponent<DialogueSubLineBase>() is { Key.Length: > 0 } theme && theme != m_DefaultSubLine)
                Register(theme);
        }
        m_CurrentSubLine = m_DefaultSubLine;
    }

    private void Register(DialogueSubLineBase theme)
    {
        // A later box with the same key, in any case, replaces the earlier one in the table.
        subLineInstances[theme.Key] = theme;
        theme.InitializeController(this);
        theme.ResetView();
    }

    /// <summary>
    /// Name, begun flag, auto advance and text effect: ReadSnapshot reads them in this order, so a
    /// change here needs the same change there.
    /// </summary>
    private void WriteSnapshot(SnapshotWriterScope writer)
    {
        var theme = CurrentSubLine;
        var isNamed = theme.Key.Length > 0;
        writer.WritePropertyName(isNamed ? theme.Key : m_DefaultSubLineName);
        writer.Write(isNamed && theme.Began);
        overrideAutoAdvance.Write(writer);
        textEffect.Write(writer);
    }

    private void ReadSnapshot(SnapshotReaderScope reader)
    {
        var name = reader.ReadPropertyNameString();
        SetSubLineBySnapshot(name, reader.ReadBoolean());
        overrideAutoAdvance.Read(reader);
        // It belongs to the line that the reader has left.
        OverrideAutoTime = null;
        textEffect.Read(reader);
    }
}
