using Duskmere;

namespace Nightlore.Server;

public sealed partial class Player
{
    /// <summary>What the objects on the campus add to every character.</summary>
    public float CampusStatBonus => ClientCampus.StatBonus(world.See<ClientCampus>(Uid)?.Campus, content.Campus);

    /// <summary>Amounts with letters.</summary>
    private void ReceiveCapital(List<string>? amounts)
    {
        if (amounts is not { Count: > 0 })
            return;
        var campus = CampusBook.Find(Uid, world, content, now);
        foreach (var text in amounts)
        {
            var (amount, letter) = CampusUtils.FormattedStringToAmount(text);
            ClientCampus.AddToCapitalInspiration(campus.Capital!, amount, letter, campus.CapitalIndex, out var index);
            campus.CapitalIndex = index;
        }
        world.Store(Uid, campus);
    }
}
