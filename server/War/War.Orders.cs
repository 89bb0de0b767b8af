using Duskmere;

namespace Nightlore.Server;

/// <summary>Orders of players. The game has checked them, but the server trusts only its own check.</summary>
public sealed partial class War
{
    /// <summary>Carries out an order. A refused one changes nothing.</summary>
    public void Order(WarCommandRequest request, Player player)
    {
        var house = player.ProfileSeen.Gid ?? throw new Refusal(APIExceptionConstants.NOT_IN_GUILD);
        var person = book.People.GetValueOrDefault(player.Uid);
        if (IsBlocked(player))
            throw new Refusal(IsCluster ? APIExceptionConstants.CLUSTER_WAR_USER_LEFT_GUILD_BLOCKED : APIExceptionConstants.WAR_USER_LEFT_GUILD_BLOCKED);
        if (Client.State is not (WarPhase.DeclarePhase or WarPhase.PreFightPhase or WarPhase.FightPhase))
            throw new Refusal(APIExceptionConstants.WAR_COMMANDS_BLOCKED);
        if (person is null || !Client.AttacksRemainingByGuild!.ContainsKey(house) || book.Cosmetics.Users!.GetValueOrDefault(player.Uid)?.Gid != house)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);

        if (request.DeclareCommand is { } declare)
            OrderDeclaration(CastleOf(declare.Castle), house);
        else if (request.AssignCommand is { } assign)
            Assign(assign, player.Uid, house);
        else if (request.ReorderCommand is { } reorder)
            Reorder(reorder, player.Uid, house);
        else
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        (person.FightsFor, person.HasOrdered, book.Houses[house].IsCalled) = (house, true, true);
    }

    /// <summary>True if the player fought for another house in this war, and so waits for the next one.</summary>
    private bool IsBlocked(Player player) =>
        IsCluster
            ? ClusterWars.IsBlocked(player, call)
            : book.People.GetValueOrDefault(player.Uid)?.FightsFor is { } before && player.ProfileSeen.Gid is { } now && before != now;

    private WarCastleInstanceClient CastleOf(string? name) => Client.Castles!.Find(x => x.Name == name) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND);

    private void OrderDeclaration(WarCastleInstanceClient castle, string house)
    {
        // Two friends have chosen the same castle, and the first declaration may have used up the only one.
        if (castle.BeingAttackedBy == house)
            return;
        if (Client.State != WarPhase.DeclarePhase || Client.AttacksRemainingByGuild![house] == 0)
            throw TooLate(APIExceptionConstants.NOT_ALLOWED);
        if (castle.BeingAttackedBy is not null)
            throw new Refusal(APIExceptionConstants.WAR_CASTLE_TAKEN);
        if (!MayDeclare(house, castle))
            throw TooLate(APIExceptionConstants.NOT_ALLOWED);
        BeginAttack(house, castle);
    }

    private void Assign(WarAssignCommand order, string uid, string house)
    {
        var castle = CastleOf(order.Castle);
        if (order.PlatoonKey is not { } key || !key.Contains('-', StringComparison.Ordinal) || OwnerOf(key) != uid)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (Client.PlatoonInstances!.GetValueOrDefault(key) is not { } team || book.Cached.Platoons![key].Mobs is not { Count: > 0 })
            throw new Refusal(APIExceptionConstants.NO_PLATOONS_TO_USE);
        var isOpen = order.Attack ? MayAttack(house, castle) : castle.Owner == house && castle.DefendingPlatoons!.Count < MostDefenders;
        if (!isOpen || team is not { InCastle: null, Remaining: > 0 })
            throw TooLate(APIExceptionConstants.NOT_ALLOWED);
        Weigh(key);
        Enter(key, castle, order.Attack);
        news.Change();
    }

    private void Reorder(WarReorderCommand order, string uid, string house)
    {
        if (!book.Cosmetics.Users![uid].Role.CanWarReorder())
            throw new Refusal(APIExceptionConstants.NOT_ENOUGH_ACCESS);
        var castle = CastleOf(order.Castle);
        var queue = castle.Owner == house ? castle.DefendingPlatoons! : castle.BeingAttackedBy == house ? castle.AttackingPlatoons!
            : throw TooLate(APIExceptionConstants.NOT_ALLOWED);
        var place = queue.IndexOf(order.PlatoonKey);
        if (place < 0)
            throw TooLate(APIExceptionConstants.NOT_FOUND);
        var target = (long)place + order.Delta;
        if (target < 0 || target >= queue.Count || (Client.State == WarPhase.FightPhase && Math.Min(place, target) < WarOrders.PlacesThatHold))
            throw TooLate(APIExceptionConstants.INVALID_NUMBER);
        queue.RemoveAt(place);
        queue.Insert((int)target, order.PlatoonKey);
        news.Change();
    }

    /// <summary>The game offers only what is possible. Meanwhile a castle may have fallen, or somebody else of the house may have been faster.</summary>
    private static Refusal TooLate(string key) => new(key) { Detail = APIExceptionConstants.WAR_MOVED_ON };
}
