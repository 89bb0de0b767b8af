using System.Globalization;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A seat in the room, taken or free.</summary>
public sealed class RaidUserViewModel
{
    public UserDataIncidental? User { get; init; }
    public List<Monster> Monsters { get; init; } = [];
    public long TotalPower { get; init; }

    /// <summary>Name of the player's house.</summary>
    public string GuildName { get; init; } = "";
    public bool Ready { get; init; }
    public bool Self { get; init; }
    public bool CanKick { get; init; }
    public bool IsTaken => User is not null;
    public bool IsFree => User is null;
    public string Name => User?.CustomName ?? "";

    /// <summary>The name of the figure: a character's, or that of a card without one, such as every newcomer's.</summary>
    public string? Character => FavoriteMob?.CharacterName ?? FavoriteMob?.Name;

    /// <summary>The character on the player's portrait.</summary>
    public Monster? FavoriteMob { get; init; }
    public string ReadyKey => Ready ? "RaidReady" : "RaidNotReady";
}

/// <summary>The player's character, name and team in a raid room, or the free seat.</summary>
public sealed class RaidUserListElement : CommandListElement<RaidUserViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_KickUserBinding = new("KickCommand, Source: Parents");
    [Authored] private PropertyBindingReference<IRelayCommand> m_InviteBinding = new("InviteFriendCommand, Source: Parents");

    [Wired]
    public void DoKickUser()
    {
        if (Item?.User?.Uid is { } uid)
            Run(m_KickUserBinding, uid);
    }

    [Wired]
    public void DoInvite() => m_InviteBinding.GetValueNoBinding(this)?.Execute(null);
}

[DefaultListElement(typeof(RaidUserListElement))]
public sealed class RaidUserContentProvider : ListContentProviderAsync<RaidUserViewModel>;

/// <remarks>User objects: the room, its raid category, the end of the hour.</remarks>
public sealed class RaidLobbyView : UICanvasComponentView<RaidLobbyViewModel>, IVisualCanvasBackButtonOverride
{
    [Authored] private TextField minPower = null!;
    [Authored] private TextField password = null!;
    [Inject] private IPopupFactory popups = null!;
    [Inject] private RaidService raids = null!;
    private (string Power, string Password) saved;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    private (string Power, string Password) Typed => (TextValidation.ReadCode(minPower.Text), TextValidation.ReadCode(password.Text));

    /// <summary>Opens the player's room above the screen that has asked for it, unless that one was closed meanwhile or the room is open already.</summary>
    public static async Task OpenAsync(IPopupFactory popups, IVisualViewModel asking, RaidClient room, RaidCategoryViewModel raid, long end)
    {
        if (popups.FindTopEntry(x => x.Settings.ViewType == typeof(RaidLobbyView) || ReferenceEquals(x.View?.ViewModelHandle, asking)) is { } top
            && top.Settings.ViewType != typeof(RaidLobbyView))
        {
            await popups.ShowPopupOnTopAsync<RaidLobbyView>(room, raid, end);
        }
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        var room = GetUserObjectOrDefault<RaidClient>(userObjects, 0)!;
        saved = (room.MinPower > 0 ? room.MinPower.ToString(CultureInfo.InvariantCulture) : "", room.Password ?? "");
        (minPower.Text, password.Text) = saved;
        ViewModel.Closing += () => popups.CloseThisPopupAsync(this).Forget();
        ViewModel.Initialize(room, GetUserObjectOrDefault<RaidCategoryViewModel>(userObjects, 1)!, GetUserObjectOrDefault<long>(userObjects, 2));
    }

    public void GoBack() => ViewModel.LeaveAsync().Forget();

    [Wired]
    public void OnRaidTimeEnded() => ViewModel.EndAsync().Forget();

    [Wired]
    public void OnWishesChanged() => (ViewModel.HasNewWishes, ViewModel.SaveKey) = (Typed != saved, "Save");

    [Wired]
    public async Task DoUpdateSettings()
    {
        var (power, code) = Typed;
        if (power.Length > 0 && RaidListViewModel.ParsePower(power) is null || code.Length > 0 && RaidListViewModel.ParsePassword(code) is null)
        {
            await popups.ShowWarningPopupOnTopForKeyAsync("RaidNumbers");
            return;
        }
        // 0 and an empty field both remove the setting.
        var wishes = new RaidCreateValues { MinPower = RaidListViewModel.ParsePower(power) ?? 0, Password = RaidListViewModel.ParsePassword(code) ?? 0 };
        if (await raids.AskAsync(new() { UpdateSettings = wishes }) is not null)
            (saved, ViewModel.HasNewWishes, ViewModel.SaveKey) = ((power, code), false, "RaidSaved");
    }
}
