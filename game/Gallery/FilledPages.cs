/*
 * Gallery pages for screens that need some state before they show anything worth looking at. A
 * page either hands arguments to its screen, through HandAsync or a lambda given to the base
 * constructor, or overrides OpenAsync to fill the view model once the base has opened the view.
 * Pages about past fights and summons first send real requests through INetworkService, so there
 * is something to look back on. When a view model keeps both a list and a task for it, both are
 * replaced together, so that a reader of either gets the sample data.
 */
using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Screens that show what the player has done do a little of it first.</summary>
[Gallery("ArenaReplays", "Screens")]
public sealed class ArenaReplaysPage() : ScreenPage("ArenaReplays")
{
    /// <summary>
    /// Upper limit only: fewer targets in the answer mean fewer fights.
    /// </summary>
    private const int Fights = 3;

    /// <summary>
    /// The fights must be over before the screen opens, since they are what it lists. The screen
    /// itself takes no arguments.
    /// </summary>
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        await FightAsync(services, Fights);
        return [];
    }

    /// <summary>
    /// Asks for targets once, then challenges the first rows one after another, each request
    /// awaited before the next. With three wanted and two rows returned, two fights happen; a null
    /// answer or null rows give none, and no exception. The cluster and war replay pages share this
    /// method.
    /// </summary>
    internal static async Task FightAsync(IComponentContext services, int fights)
    {
        var network = services.Resolve<INetworkService>();
        var found = await network.Do(new ArenaRequest { GetTargets = true }).ResponseHandling(ResponseHandling.None).FetchAsync<ArenaResponse>();
        foreach (var row in (found?.UserRows ?? []).Take(fights))
            await network.Do(new ArenaRequest { Challenge = row.Uid }).ResponseHandling(ResponseHandling.None).FetchAsync<ArenaResponse>();
    }
}

/// <summary>Shows fights of the player's own server, because there are none between two seasons.</summary>
[Gallery("ClusterArenaReplays", "Screens")]
public sealed class ClusterArenaReplaysPage() : ScreenPage("ClusterArenaReplays")
{
    private const int Fights = 3;

    /// <summary>
    /// Fights first, opens the view second, and then overwrites its list with the replays that an
    /// ArenaReplaysViewModel requests for the ordinary arena. A view of another type, or none, is
    /// returned untouched.
    /// </summary>
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        await ArenaReplaysPage.FightAsync(services, Fights);
        var view = await base.OpenAsync(services);
        if (view is ClusterArenaReplaysView { ViewModel: { } replays })
        {
            replays.Replays = await new ArenaReplaysViewModel(services.Resolve<PopupFactory>(), services.Resolve<INetworkService>()).DoReplaysRequestAsync();
            // Wraps the same list in a finished task, so code that awaits the request sees what
            // Replays holds.
            replays.ReplaysRequestAsync = Task.FromResult<List<ArenaReplayModel>?>(replays.Replays);
        }
        return view;
    }
}

/// <summary>
/// Makes one summon before the history opens, so that the history has an entry.
/// </summary>
[Gallery("SummonHistory", "Screens")]
public sealed class SummonHistoryPage() : ScreenPage("SummonHistory")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var network = services.Resolve<INetworkService>();
        var banners = await network.Do(new BannersRequest()).FetchAsync<BannersResponse>();
        // Only the first banner is used. With no answer or no banners the summon is skipped and
        // the screen still gets its empty arguments.
        if (banners?.Banners?.FirstOrDefault() is { } banner)
            await network.Do(new SummonRequest { Banner = banner.Name, SpinIndex = 1, UseTickets = true })
                .ResponseHandling(ResponseHandling.None).FetchAsync<SummonResponse>();
        return [];
    }
}

/// <summary>Fills a list of contacts with members of the player's own house, because real contacts would first have to accept.</summary>
public abstract class ContactsScreenPage(string route) : HouseScreenPage(route)
{
    /// <summary>
    /// Upper limit; a small house gives fewer contacts, and a house of one gives none.
    /// </summary>
    private const int Contacts = 8;

    /// <summary>
    /// Opens the screen, turns up to eight house members other than the player into FriendDetails,
    /// and leaves it to ShowAsync to put them into the particular view model. The house is read
    /// after the base has opened the view. A missing guild or a null result becomes an empty list,
    /// so ShowAsync never gets null people from here.
    /// </summary>
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        var (player, house) = (services.Resolve<PlayerProfile>(), services.Resolve<HouseMembership>());
        var people = await services.Resolve<FriendsService>().DoCreateDetailsListAsync(
            [.. (house.Guild?.Members?.Keys ?? Enumerable.Empty<string>()).Where(x => x != player.Uid).Take(Contacts)], FriendActionType.DirectMessage) ?? [];
        if (view is not null)
            await ShowAsync(view, people);
        return view;
    }

    /// <summary>
    /// Called only with a view that is not null. Implementations cast it to the view of their own
    /// route, so the route and the cast have to change together.
    /// </summary>
    protected abstract Task ShowAsync(IVisualBase view, List<FriendDetails> people);

    /// <summary>
    /// Contacts have no use for the fish and cats of a house, so none are handed on.
    /// </summary>
    protected override object?[] Objects(List<GuildFishClient> fish, List<GuildCatClient> cats, IComponentContext services) => [];
}

[Gallery("Contacts", "Screens")]
public sealed class ContactsPage() : ContactsScreenPage("Contacts")
{
    /// <summary>
    /// Waits until the view model has details of its own before replacing them; written earlier,
    /// the sample could be overwritten when that first load ends. If the wait reports false, the
    /// view stays as it is.
    /// </summary>
    protected override async Task ShowAsync(IVisualBase view, List<FriendDetails> people)
    {
        var contacts = ((FriendsListView)view).ViewModel;
        if (!await AwaitAsync(view, () => contacts.Details is not null))
            return;
        (contacts.DetailsAsync, contacts.Details, contacts.Windows) = (Task.FromResult(people), people, FriendWindow.Of(people));
        // The heading is the bare number of people, such as "8" for a full list.
        contacts.Heading = $"{people.Count}";
    }
}

[Gallery("ChatCreateGroup", "Screens")]
public sealed class ChatCreateGroupPage() : ContactsScreenPage("ChatCreateGroup")
{
    /// <summary>
    /// Follows the same order as the contacts page: wait for the first Users, then replace them.
    /// </summary>
    protected override async Task ShowAsync(IVisualBase view, List<FriendDetails> people)
    {
        var group = ((ChatCreateGroupView)view).ViewModel;
        if (!await AwaitAsync(view, () => group.Users is not null))
            return;
        group.Users = new(people);
        // The task carries the very collection assigned to Users, not a second one built from
        // people, so later changes to it show through both.
        group.UsersTask = Task.FromResult(group.Users);
    }
}

/// <summary>
/// Hands over three arguments in a fixed order: the Master role, a map from member id to present
/// role, and the member rows built from freshly fetched user data.
/// </summary>
[Gallery("HouseRoleUserSelect", "Screens")]
public sealed class HouseRoleUserSelectPage() : HouseScreenPage("HouseRoleUserSelect")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        // The base goes first because the next line relies on the player having a guild.
        await base.HandAsync(services);
        var house = services.Resolve<HouseMembership>().Guild!;
        var people = await services.Resolve<INetworkService>().Do(new UserDataRequest { IDs = [.. house.Members!.Keys], IncludeTotalPowers = true })
            .FetchAsync<UserDataResponse>();
        return [GuildRole.Master, house.Members.ToDictionary(static x => x.Key, static x => x.Value.Role),
            HouseMemberViewModel.ListOf(people!, house, services.Resolve<HouseService>().Now)];
    }
}

/// <summary>Neighbours who answer at once.</summary>
[Gallery("RaidInviteFriend", "Screens")]
public sealed class RaidInviteFriendPage() : HouseScreenPage("RaidInviteFriend")
{
    /// <summary>
    /// Number of neighbours kept from the front of the member list.
    /// </summary>
    private const int Awake = 6;

    /// <summary>
    /// Replaces the friends only after the base has opened the view. The rows come from all members
    /// of the house, the player included, cut to the first six; a smaller house gives fewer.
    /// </summary>
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        var house = services.Resolve<HouseMembership>().Guild!;
        var people = await services.Resolve<INetworkService>().Do(new UserDataRequest { IDs = [.. house.Members!.Keys], IncludeTotalPowers = true })
            .FetchAsync<UserDataResponse>();
        if (view is RaidInviteFriendView { ViewModel: { } invitation })
            invitation.Friends = [.. HouseMemberViewModel.ListOf(people!, house, services.Resolve<HouseService>().Now).Take(Awake)];
        return view;
    }
}

/// <summary>A story's screen shows nothing by itself.</summary>
public abstract class ToldScreenPage(string route, string story) : ScreenPage(route)
{
    /// <summary>
    /// Doesn't call the base. It changes to an empty screen, starts the story on top of that, and
    /// returns whichever popup is current afterwards, since the story decides which view that is.
    /// </summary>
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var popups = services.Resolve<PopupFactory>();
        await popups.ChangeToPopupAsync<EmptyScreenView>();
        await services.Resolve<StoryEventService>().StartStoryAsync(story);
        return popups.GetCurrentPopup();
    }
}

/// <summary>
/// The second argument is the name of the story to start, not a route.
/// </summary>
[Gallery("StoryEvent", "Screens")]
public sealed class StoryEventPage() : ToldScreenPage("StoryEvent", "FirstBell");

[Gallery("TutorialEvent", "Screens")]
public sealed class TutorialEventPage() : ToldScreenPage("TutorialEvent", "ArenaTutorial");

/// <summary>
/// Hands over the first archived event. The archive arrives with the events response, so the page
/// waits until it has at least one entry; without that wait index 0 might not exist yet.
/// </summary>
[Gallery("PastEvent", "Screens")]
public sealed class PastEventPage() : ScreenPage("PastEvent")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var events = services.Resolve<EventsService>();
        await Wait.Until(() => events.GetLatestResponse().Archive is { Count: > 0 });
        return [events.GetLatestResponse().Archive![0]];
    }
}

[Gallery("Purchase", "Screens")]
public sealed class PurchasePage() : ScreenPage("Purchase", static _ => [SampleThings.Few]);

[Gallery("StoryRewards", "Screens")]
public sealed class StoryRewardsPage() : ScreenPage("StoryRewards", static _ => [SampleThings.Few]);

/// <summary>
/// The earnings are given to the view after opening instead of as arguments. Any other view, or
/// null, is passed through unchanged.
/// </summary>
[Gallery("CampusEarnings", "Screens")]
public sealed class CampusEarningsPage() : ScreenPage("CampusEarnings")
{
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        (view as CampusEarningsView)?.Initialize(SampleEarnings.Night);
        return view;
    }
}

/// <summary>
/// The L suffix matters: the number is boxed into an object array, and a boxed int can't be unboxed
/// as a long. The raid defeat page does the same.
/// </summary>
[Gallery("EventPoints", "Screens")]
public sealed class EventPointsPage() : ScreenPage("EventPoints", static _ => [1_240L]);

[Gallery("RaidDefeat", "Screens")]
public sealed class RaidDefeatPage() : ScreenPage("RaidDefeat", static _ => [4_200L]);

/// <summary>
/// Both strings are text keys, not finished text.
/// </summary>
[Gallery("Warning", "Screens")]
public sealed class WarningPage() : ScreenPage("Warning", static _ => ["UI/LockedTitle", "UI/LockedMessage"]);

[Gallery("SkippableConfirmation", "Screens")]
public sealed class SkippableConfirmationPage() : ScreenPage("SkippableConfirmation", static _ => ["UI/LockedTitle", "UI/LockedMessage"]);

/// <summary>The steps of a piece, each as its own way leads there.</summary>
[Gallery("AccessoryPeculiarity", "Screens")]
public sealed class AccessoryPeculiarityPage() : ScreenPage("AccessoryPeculiarity",
    static x => [.. SampleEquipment.Accessory(SampleEquipment.Jewel(x)), PieceStep.Rank]);

/// <summary>
/// As on the other accessory pages, the arguments are those of SampleEquipment.Accessory with the
/// step appended, so the step has to stay last.
/// </summary>
[Gallery("AccessoryHistory", "Screens")]
public sealed class AccessoryHistoryPage() : ScreenPage("AccessoryHistory",
    static x => [.. SampleEquipment.Accessory(SampleEquipment.Jewel(x)), PieceStep.History]);

[Gallery("AccessoryArcane", "Screens")]
public sealed class AccessoryArcanePage() : ScreenPage("AccessoryArcane",
    static x => [.. SampleEquipment.Accessory(SampleEquipment.Jewel(x)), PieceStep.Arcane]);

[Gallery("AccessoryGems", "Screens")]
public sealed class AccessoryGemsPage() : ScreenPage("AccessoryGems", static x => [.. SampleEquipment.Accessory(SampleEquipment.Jewel(x)), PieceStep.Gems]);

[Gallery("PostCardPeculiarity", "Screens")]
public sealed class PostCardPeculiarityPage() : ScreenPage("PostCardPeculiarity", static x => [.. SampleEquipment.PostCard(x), PieceStep.Rank]);

/// <summary>
/// Payout shared by the purchase and story reward pages.
/// </summary>
internal static class SampleThings
{
    /// <summary>
    /// Builds a new payout on each read, so one screen can't change what another is given.
    /// </summary>
    public static PackagePayout Few => new()
    {
        Currency = new() { [Constants.FSTONES] = 20, [Constants.GOLD] = 1_000 },
        ImproveItems = new() { [ImproveItemName.ExpSeed] = 50 },
    };
}

/// <summary>Shows fights of the arena, because those over a castle take an evening.</summary>
[Gallery("WarReplays", "Screens")]
public sealed class WarReplaysPage() : WarScreenPage("WarReplays")
{
    /// <summary>
    /// As on the arena page, an upper limit on the fights made before opening.
    /// </summary>
    private const int Fights = 3;
    /// <summary>
    /// Characters kept on each side of a replay.
    /// </summary>
    private const int LineUp = 6;

    /// <summary>
    /// The base has to prepare the war before its arguments can be created.
    /// </summary>
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        await base.HandAsync(services);
        return [services.Resolve<WarService>().CreateWarArgs().Instance, "0"];
    }

    /// <summary>
    /// Fights in the arena, opens the war screen, then fills it with those arena replays. The
    /// line-ups are cut on the config objects inside the list, so the finished task set afterwards
    /// shows the cut as well. A side of 20 becomes 6, a side of 4 stays 4, and a null side stays
    /// null; replays without a ServerBattleConfig are passed over.
    /// </summary>
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        await ArenaReplaysPage.FightAsync(services, Fights);
        var view = await base.OpenAsync(services);
        if (view is WarReplaysView { ViewModel: { } replays })
        {
            replays.Replays = await new ArenaReplaysViewModel(services.Resolve<PopupFactory>(), services.Resolve<INetworkService>()).DoReplaysRequestAsync();
            // Players who fight over a castle send a line-up, not all their characters.
            foreach (var fight in (replays.Replays ?? []).Select(static x => x.Replay.Config).OfType<ServerBattleConfig>())
                (fight.P1Mobs, fight.P2Mobs) = (fight.P1Mobs?.Take(LineUp).ToList(), fight.P2Mobs?.Take(LineUp).ToList());
            replays.ReplaysRequestAsync = Task.FromResult<List<ArenaReplayModel>?>(replays.Replays);
        }
        return view;
    }
}
