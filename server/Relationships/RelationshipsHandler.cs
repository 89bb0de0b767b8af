using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Lists relationships between characters. When all of one are fully awakened, the player can complete it for a reward.</summary>
internal sealed class RelationshipsHandler : RequestHandler<RelationshipsRequest, RelationshipsResponse>
{
    public override RelationshipsResponse Answer(RelationshipsRequest request, Call call)
    {
        var payout = request.Claim is { } name ? Complete(name, call) : null;
        var response = new RelationshipsResponse
        {
            Relationships = [.. call.Content.Relationships], Buffs = call.Player.RelationshipBuffs,
            Payout = payout, Refresh = call.NextDay
        };
        SideEffects.TellOwnership(call.Player, response.Incidentals);
        return response;
    }

    private static PackagePayout Complete(string name, Call call)
    {
        var relationship = call.Content.Relationships.FirstOrDefault(x => x.Name == name) ?? throw new Refusal(APIExceptionConstants.NOT_A_KNOWN_RELATIONSHIP);
        if (call.Player.Record.Relationships.Contains(name))
            throw new Refusal(APIExceptionConstants.ALREADY_CLAIMED);
        if (!relationship.Mobs!.TrueForAll(x => AwakeningOf(x, call) >= Tables.MAX_AWAKENING))
            throw new Refusal(APIExceptionConstants.MISSION_NOT_FINISHED);
        call.Player.Record.Relationships.Add(name);
        call.Player.SaveRecord();
        return call.Give(relationship.Package!);
    }

    /// <summary>Awakenings of a character, including unused tokens; 0 if the player doesn't have it.</summary>
    private static long AwakeningOf(string name, Call call)
    {
        var (world, uid) = (call.World, call.Player.Uid);
        var awakening = world.Find<MonsterInstance>(uid, name)?.Awakening
            ?? world.Find<PostCardInstance>(uid, name)?.Awakening
            ?? world.All<MonsterInstance>(uid).Values.FirstOrDefault(x => x.PostCard?.ModelType == name)?.PostCard!.Awakening;
        return awakening is { } known ? known + call.Player.Amount(Stock.AwkTokens, name) : 0;
    }
}
