using Duskmere;

namespace Nightlore.Server;

/// <summary>Pays for each step that somebody has grown fonder of the player, once.</summary>
internal sealed class StoryChatHandler : RequestHandler<StoryChatRequest, StoryChatResponse>
{
    private const string Reward = "AffinityStep";

    public override StoryChatResponse Answer(StoryChatRequest request, Call call)
    {
        if (request is not { Character: { } person, Reward: { } level } || request.Progress is not null)
            throw new UnansweredException("conversations by letter");
        var player = call.Player;
        if (level < 1 || level > Tables.AffinityLevel(player.Amount(Stock.CharacterAffinity, person)))
            throw new Refusal(APIExceptionConstants.MISSION_NOT_FINISHED);
        var claimed = player.Record.AffinityRewardClaims.GetValueOrDefault(person) ?? [];
        if (claimed.Contains(level))
            throw new Refusal(APIExceptionConstants.ALREADY_CLAIMED);
        player.Record.AffinityRewardClaims[person] = [.. claimed, level];
        player.SaveRecord();
        return new() { Payout = call.Give(Reward) };
    }
}
