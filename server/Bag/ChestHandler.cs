using Duskmere;

namespace Nightlore.Server;

/// <summary>Opens chests, each with its own draw, or lists what a chest may contain.</summary>
internal sealed class ChestHandler : RequestHandler<ChestRequest, ChestResponse>
{
    public override ChestResponse Answer(ChestRequest request, Call call)
    {
        if (string.IsNullOrEmpty(request.Open))
            return new() { ChestClient = Find(request.ChestClient, call) };
        if (request.Count < 1)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);

        var (player, chest) = (call.Player, Find(request.Open, call));
        // Refuses before anything is drawn if there are too few.
        player.Pay(new()
        {
            Chests = new() { [chest.Name] = request.Count },
            Tickets = string.IsNullOrEmpty(chest.Key) ? null : new() { [chest.Key] = request.Count },
        });
        var payout = new PackagePayout();
        for (var opened = 0; opened < request.Count; opened++)
            payout.AddPayout(call.Chance.Draw(chest.PackageOdds!));
        player.Receive(payout);
        return new() { Payout = payout };
    }

    private static ChestClient Find(string? name, Call call) =>
        name is not null && call.Content.Chests.GetValueOrDefault(name) is { PackageOdds: not null } chest
            ? chest
            : throw new Refusal(APIExceptionConstants.NOT_FOUND);
}
