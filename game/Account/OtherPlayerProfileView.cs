using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One of the other player's characters.</summary>
public sealed record ProfileCompanion(Monster Model, long Power)
{
    private const int MostInFront = 4;

    public string? CharacterName => Model.CharacterName;
    public MonsterRarity Rarity => Model.Rarity;

    /// <summary>The strongest characters come first.</summary>
    public static (ListModel<ProfileCompanion> InFront, ListModel<ProfileCompanion> Behind) Arrange(IEnumerable<ProfileCompanion> company)
    {
        var strongest = company.OrderByDescending(static x => x.Power).ToList();
        return (new([.. strongest.Take(MostInFront)]), new([.. strongest.Skip(MostInFront)]));
    }
}

/// <remarks>User object: the player's id.</remarks>
public sealed class OtherPlayerProfileView : UICanvasComponentView<OtherPlayerProfileViewModel>
{
    [Inject] private PopupFactory popups = null!;
    [Inject] private HouseMembership house = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public Task SendChatMessage() => ChatView.ShowAsync(popups, ViewModel.Uid, asking: this);

    [Wired]
    public void ShowHouseDetails() => NavigateHouseDetails.Navigate(ViewModel.Gid, house, popups);

    [Wired]
    public void ShowPlatoons() => GetComponent<NavigatePlayerPlatoons>()!.Navigate(ViewModel.Uid);

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.InitializeAsync(GetUserObjectOrDefault<string>(userObjects, 0) ?? "").Forget();
}

public sealed class CharacterPowerCell : ListElementT<ProfileCompanion>;

[DefaultListElement(typeof(CharacterPowerCell))]
public sealed class CharacterPowerList : ListModelContentProvider<ProfileCompanion>;
