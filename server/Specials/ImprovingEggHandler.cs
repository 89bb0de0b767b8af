using Duskmere;

namespace Nightlore.Server;

/// <summary>Tickets buy an egg and warm it. It may grow, hatch or stay as it is. A higher level hatches better prizes.</summary>
internal sealed class ImprovingEggHandler : RequestHandler<ImprovingEggRequest, ImprovingEggResponse>
{
    public override ImprovingEggResponse Answer(ImprovingEggRequest request, Call call)
    {
        if (request.Name is not { } name || SpecialsHandler.HasEnded(name, call.Now, call.Content) || Read(call).GetValueOrDefault(name) is not { } levels)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        var egg = call.World.Get<Egg>(call.Player.Uid, name);
        var payout = request.StepForward ? Step(egg, levels[egg.Level], call) : null;
        if (request.StepForward)
            call.World.Store(call.Player.Uid, egg, name);
        var next = levels[egg.Level];
        return new()
        {
            Level = egg.Level,
            Payout = payout,
            NextTicketName = next.Ticket,
            NextTicketCount = next.Count,
        };
    }

    public static bool CanStep(string name, Call call)
    {
        var next = Read(call)[name][call.World.Get<Egg>(call.Player.Uid, name).Level];
        return call.Player.Amount(Stock.Tickets, next.Ticket) >= next.Count;
    }

    private static PackagePayout? Step(Egg egg, EggLevel level, Call call)
    {
        call.Player.Pay(new() { Tickets = new() { [level.Ticket] = level.Count } });
        var change = call.Chance.Draw([(Levels: 1, Weight: level.Rise), (Levels: -egg.Level, Weight: level.Hatch),
            (Levels: 0, Weight: level.Stay)], x => x.Weight).Levels;
        egg.Level += change;
        if (change >= 0)
            return null;
        var hatched = call.Chance.Draw(level.Inside!);
        call.Player.Receive(hatched);
        Notice.Tell(call, call.Player, "Egg");
        return hatched;
    }

    private static Dictionary<string, List<EggLevel>> Read(Call call) =>
        call.Content.Once(static x => x.Read<Dictionary<string, List<EggLevel>>>("Server/Eggs.json"));
}

/// <summary>A player's egg.</summary>
public sealed class Egg
{
    /// <summary>0: there is none.</summary>
    public int Level { get; set; }
}

/// <summary>The price and the chances of one more step. The chances are weights.</summary>
internal sealed class EggLevel
{
    public string Ticket { get; set; } = "";
    public int Count { get; set; } = 1;
    public int Rise { get; set; }
    public int Hatch { get; set; }
    public int Stay { get; set; }

    /// <summary>None on the level without an egg.</summary>
    public PackageOdds? Inside { get; set; }
}
