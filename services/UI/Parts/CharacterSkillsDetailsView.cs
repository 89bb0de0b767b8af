using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a character can do, and how it hurts.</summary>
public sealed partial class CharacterSkillsDetailsViewModel(
    PlayerProfile player, OwnedThings owned, IModelMultiContainerProvider contentProvider) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsPhysical)), NotifyPropertyChangedFor(nameof(IsMagical)), NotifyPropertyChangedFor(nameof(IsMixed)),
        NotifyPropertyChangedFor(nameof(UniqueSkills))]
    private MonsterInstanceDetails? details;

    public bool IsPhysical => Details is { IsPhysical: true, IsMixed: false };
    public bool IsMagical => Details is { IsMagical: true, IsMixed: false };
    public bool IsMixed => Details is { IsMixed: true };

    /// <summary>The one that grows with each awakening, as it is now.</summary>
    public TrainingSkillDetailsModel[] UniqueSkills => Details is { HasUniqueSkill: true } character ? [character.UniqueSkill] : [];

    public void Initialize(MonsterInstanceDetails shown) => Details = shown.Refresh();

    /// <param name="card">Shows the character with whom it is linked.</param>
    public void Initialize(PostCardInstanceDetails card)
    {
        if (MonsterInstanceDetails.Get(card.MonsterTarget, contentProvider, player.Rank) is { } linked)
            Initialize(linked);
    }

    public void Initialize(string uid, string modelType)
    {
        if (uid == player.Uid && owned.Monsters.TryGetValue(modelType, out var character))
            Initialize(new MonsterInstanceDetails(player.Rank, character, contentProvider));
    }
}

/// <remarks>User objects: the character, a postcard, or the player's uid and the character's name.</remarks>
public sealed class CharacterSkillsDetailsView : UICanvasComponentView<CharacterSkillsDetailsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, MonsterInstanceDetails details) =>
        popupFactory.ShowPopupOnTopAsync<CharacterSkillsDetailsView>(details).Forget();

    public static void Show(IPopupFactory popupFactory, string uid, string modelType) =>
        popupFactory.ShowPopupOnTopAsync<CharacterSkillsDetailsView>(uid, modelType).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (userObjects?.ElementAtOrDefault(0) is MonsterInstanceDetails shown)
            ViewModel.Initialize(shown);
        else if (userObjects?.ElementAtOrDefault(0) is PostCardInstanceDetails card)
            ViewModel.Initialize(card);
        else
            ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0)!, GetUserStringOrDefault(userObjects, 1)!);
    }
}
