/*
 * Draws one message of a chat and hands taps on it to commands found on its parents.
 * StoryChatMessageList chooses the template by type and sender; parts that a template may lack,
 * such as the wave, are nullable. A voice message starts a load that can outlast the row's
 * interest in it: drawn names the entry whose wave is wanted, and a load that no longer matches it
 * drops its result. OnUpdate then fills the wave from the parent's StoryChatVoice.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One message. A voice message has a wave that fills while it is heard.</summary>
public sealed class StoryChatMessageView : ListElementT<StoryChatMessageViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_ShowProfileCommand = new("ShowProfileCommand, Source: Parents");
    [Authored] private PropertyBindingReference<IRelayCommand<StoryChatEntry>> m_ClickCommand = new("ClickCommand, Source: Parents");
    [Authored] private PropertyBindingReference<StoryChatVoice> m_Voice = new("Voice, Source: Parents");

    /// <summary>The button selected for the keyboard while the chat waits for this message.</summary>
    [Authored] private FirstByTab? next;
    [Authored] private Image? audioWaveForm;
    [Authored] private Image? audioWaveFormProgress;
    [Authored] private Label? length;
    private IAssetCatalogService assets = null!;
    private StoryChatVoice? voice;
    private Texture? waveformTexture;
    private StoryChatEntry? drawn;

    [Inject]
    public void Construct(IAssetCatalogService catalogue) => assets = catalogue;

    [Wired]
    public void DoClickAction() => Run(m_ClickCommand, Item?.Entry);

    [Wired]
    public void ShowProfile() => Run(m_ShowProfileCommand, Item?.Entry.Character);

    protected override void HandleAfterItemChanged(StoryChatMessageViewModel? old, StoryChatMessageViewModel? value)
    {
        base.HandleAfterItemChanged(old, value);
        // Set on each change, also to false, because a row can pass from an awaited message to
        // another one.
        next?.Enabled = value is { IsAwaited: true };
        // Compares entries, not view models: a new view model for the same voice message keeps the
        // wave instead of loading the clip again.
        if (audioWaveForm is not null && value is { Entry: { Type: StoryChatEntryType.Sound } entry } && entry != drawn)
            SetupAudioMessage(entry).Forget();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (audioWaveFormProgress is null)
            return;
        // Looked up until found, then kept. Without a voice the wave stays empty.
        voice ??= m_Voice.GetValueNoBinding(this);
        audioWaveFormProgress.FillAmount = voice?.ProgressOf(Item?.Entry) ?? 0;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ForgetWave();
    }

    /// <summary>The row may show another message by the time the sound has loaded.</summary>
    private async Task SetupAudioMessage(StoryChatEntry entry)
    {
        // Must come before drawn is set, since ForgetWave clears that field as well.
        ForgetWave();
        drawn = entry;
        var load = assets.LoadAsset<AudioClip>(entry.Attachment ?? "");
        try
        {
            await load.WaitAsync();
            if (load.Result is not { } clip)
                return;
            var wave = await Wait.ForWork(() => StoryChatWave.GetWaveform(clip));
            // Checked after the last wait. Nothing below yields, so the row can't change between
            // this check and the new sprites.
            if (IsDestroyed || drawn != entry)
                return;
            waveformTexture = StoryChatWave.Paint(wave);
            // Both images share one sprite and differ in how far they are filled.
            audioWaveForm!.Sprite = audioWaveFormProgress!.Sprite = new(waveformTexture);
            // Whole seconds, rounded down: 65.9 becomes 65, then 65 / 60 = 1 and 65 % 60 = 5,
            // which gives "1:05".
            if (length is not null)
                length.Text = $"{(int)clip.Length / 60}:{(int)clip.Length % 60:00}";
        }
        finally
        {
            // Runs on each way out, also after an early return or a failed load. The painted
            // texture no longer needs the clip.
            assets.Release(load);
        }
    }

    private void ForgetWave()
    {
        // Comes before the early return, so that a load still under way is disowned even when no
        // texture exists yet.
        drawn = null;
        if (waveformTexture is null)
            return;
        // The images let go of the sprite before its texture is disposed, so neither draws from a
        // disposed texture.
        audioWaveForm.Live()?.Sprite = null;
        audioWaveFormProgress.Live()?.Sprite = null;
        waveformTexture.Dispose();
        waveformTexture = null;
    }

    private void Run<T>(PropertyBindingReference<IRelayCommand<T>> reference, T? argument) where T : class
    {
        // Does nothing without an argument or a command, or when the command can't run now.
        if (argument is not null && reference.GetValueNoBinding(this) is { } command && command.CanExecute(argument))
            command.Execute(argument);
    }
}

/// <summary>
/// Index of the template: text, voice, picture, film and sticker, each for others and then for the player's own; then places, deleted messages, members who
/// left, a chapter's start and end, and typing.
/// </summary>
[DefaultListElement(typeof(StoryChatMessageView))]
public sealed class StoryChatMessageList : MultiTemplateContentProvider<StoryChatMessageViewModel>
{
    protected override int GetPoolIndexForData(int row)
    {
        // The numbers must match the order of the templates. The player's own picture gives 4 + 1
        // = 5, somebody else's sticker 8. From 10 on both sides share a template, and types not
        // named here count as text, 0 or 1.
        var message = List![row];
        var own = message.IsOwn ? 1 : 0;
        return message.Entry.Type switch
        {
            StoryChatEntryType.Sound => 2 + own,
            StoryChatEntryType.Image => 4 + own,
            StoryChatEntryType.Video => 6 + own,
            StoryChatEntryType.Sticker => 8 + own,
            StoryChatEntryType.Location => 10,
            StoryChatEntryType.Delete => 11,
            StoryChatEntryType.Leave => 12,
            StoryChatEntryType.Start => 13,
            StoryChatEntryType.End => 14,
            StoryChatEntryType.Typing => 15,
            _ => own,
        };
    }
}
