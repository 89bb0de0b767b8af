using Duskmere;

namespace Nightlore.Server;

/// <summary>Sells steps for stones, one after the other. Each has a reward, once.</summary>
internal sealed class FountainHandler : RequestHandler<FountainRequest, FountainResponse>
{
    public override FountainResponse Answer(FountainRequest request, Call call)
    {
        if (request.Fountain is not { } name || SpecialsHandler.HasEnded(name, call.Now, call.Content)
            || Read(call).GetValueOrDefault(name) is not { } fountain)
        {
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        }
        var player = call.Player;
        var step = player.Used(StepsOf(name), Period.Ever);
        player.Use(StepsOf(name), fountain.Count, Period.Ever);
        player.Pay(new() { Currency = new() { [Constants.TOTAL_STONES] = fountain[step] } });
        // Games look into these packages, too.
        return new() { Payout = call.Give($"{name}{step + 1}") };
    }

    /// <summary>All fountains, with the player's steps.</summary>
    public static Dictionary<string, Fountain> FountainsOf(Call call) => Read(call).ToDictionary(x => x.Key, x => new Fountain
    {
        Name = x.Key, InvestmentSteps = x.Value, CurrentStep = call.Player.Used(StepsOf(x.Key), Period.Ever),
    });

    public static bool HasSteps(string name, Call call) => call.Player.Used(StepsOf(name), Period.Ever) < Read(call)[name].Count;

    private static Dictionary<string, List<int>> Read(Call call) =>
        call.Content.Once(static x => x.Read<Dictionary<string, List<int>>>("Server/Fountains.json"));

    private static string StepsOf(string fountain) => $"fountain {fountain}";
}
