using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class GuildListElement : CommandListElement<GuildIncidental>
{
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_JoinCommand = new("JoinGuildCommand, Source: Parents");
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_ApplyCommand = new("ApplyToGuildCommand, Source: Parents");
    [Inject] private IPopupFactory popups = null!;
    [Inject] private HouseMembership house = null!;
    [Inject] private HouseService houses = null!;

    public bool IsOpen => Item?.GuildType == GuildType.Open;
    public bool IsClosed => Item?.GuildType == GuildType.Closed && !HasKnocked;
    public bool HasKnocked => Item?.Gid is { } id && houses.Knocked.Contains(id);
    public bool HasIntro => IntroLine.Length > 0;

    /// <summary>What the house says of itself, on one line.</summary>
    public string IntroLine => Item?.Intro?.ReplaceLineEndings(" ") ?? "";
    public int Level => Tables.GuildLevel(Item?.Xp ?? 0);

    [Wired]
    public void DoJoin() => Run(m_JoinCommand, Item!.Gid!);

    [Wired]
    public void DoApply() => Run(m_ApplyCommand, Item!.Gid!);

    [Wired]
    public void ShowDetails() => NavigateHouseDetails.Navigate(Item?.Gid, house, popups);

    protected override void HandleAfterItemChanged(GuildIncidental? old, GuildIncidental? value)
    {
        OnPropertyChanged(nameof(IsOpen));
        OnPropertyChanged(nameof(IsClosed));
        OnPropertyChanged(nameof(HasKnocked));
        OnPropertyChanged(nameof(HasIntro));
        OnPropertyChanged(nameof(IntroLine));
        OnPropertyChanged(nameof(Level));
    }
}
