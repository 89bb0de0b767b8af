using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a reached step of affinity gives, once.</summary>
public sealed class CharacterProfileRewardViewModel
{
    public PackagePayout Payout { get; init; } = new();
    public int AffinityLevelRequired { get; init; }
    public bool IsClaimable { get; set; }
    public string ClaimKey => IsClaimable ? "Collect" : "ProfileClaimed";
}

/// <summary>A chapter of this person's messages that the player has read.</summary>
/// <param name="StoryName">The chat's.</param>
public sealed record CharacterProfileStoryViewModel(StoryChatChapter ChapterData, int Chapter, string StoryName)
{
    public string ChapterNameKey => $"StoryChat/{StoryName}{Chapter}Name";
    public string ChapterLocationKey => $"StoryChat/{StoryName}{Chapter}Location";
}

/// <param name="TextKey">The key of the spoken text.</param>
/// <param name="Timing">The occasion whose recording is played.</param>
public sealed record CharacterProfileVoice(string TextKey, ChibiVoiceTiming Timing);

/// <remarks>User objects: the person's short name, and whether the rewards are what the player has come for.</remarks>
public sealed class CharacterProfileView : UICanvasComponentView<CharacterProfileViewModel>
{
    [Authored] private Tab? rewards;
    [Inject] private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, string name, bool showsRewards = false) =>
        popupFactory.ShowPopupOnTopAsync<CharacterProfileView>(name, showsRewards).Forget();

    [Wired]
    public void ShowPicture()
    {
        if (ViewModel.Card is { } card)
            popupFactory.ShowPopupOnTopAsync<ImageFulllScreenView>(card).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(userObjects?.ElementAtOrDefault(0) as string ?? throw new InvalidOperationException("Nobody has told whose profile to show."));
        if (GetUserObjectOrDefault<bool>(userObjects, 1))
            rewards?.Set(true);
    }
}

[DefaultListElement(typeof(CharacterProfileVoiceListElement))]
public sealed class CharacterProfileVoiceListContentProvider : ListModelContentProvider<CharacterProfileVoice>;

public sealed class CharacterProfileVoiceListElement : ListElementT<CharacterProfileVoice>;

[DefaultListElement(typeof(CharacterProfileRewardListElement))]
public sealed class CharacterProfileRewardListContentProvider : ListModelContentProvider<CharacterProfileRewardViewModel>;

public sealed class CharacterProfileRewardListElement : ListElementT<CharacterProfileRewardViewModel>
{
    [Authored]
    private PropertyBindingReference<IRelayCommand<CharacterProfileRewardViewModel>> m_ClaimCommand = new("ClaimRewardCommand, Source: CharacterProfileView");

    [Wired]
    public void ClaimCommand() => m_ClaimCommand.GetValueNoBinding(this)?.Execute(Item);
}

[DefaultListElement(typeof(CharacterProfileStoryListElement))]
public sealed class CharacterProfileStoryListContentProvider : ListModelContentProvider<CharacterProfileStoryViewModel>;

public sealed class CharacterProfileStoryListElement : ListElementT<CharacterProfileStoryViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<CharacterProfileStoryViewModel>> m_WatchCommand = new("PlayStoryCommand, Source: Parents");

    [Wired]
    public void WatchCommand() => m_WatchCommand.GetValueNoBinding(this)?.Execute(Item);
}
