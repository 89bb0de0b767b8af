using Brindle.Battle;
using CsCheck;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Whatever is put on, taken off, confirmed and refused, in any order: no piece is lost, and none is in two places.</summary>
public sealed class EquipPropertyTests : IDisposable
{
    private static readonly string[] characters = ["CharWesAcademy", "CharMaxAcademy"];
    private static readonly string[] pieces = ["PCAshmere", "PCWesLastLamp", "r1", "r2", "SteelRing", "SteelRing", "p1", "b1", "SteelPerf", "s1", "s2", "s3"];

    private readonly PlayerRig rig = new();
    private readonly List<PlayerInventoryTransaction> open = [];

    public void Dispose() => rig.Dispose();

    [Fact]
    public void Every_piece_is_in_one_place()
    {
        var step = Gen.Select(Gen.Int[0, 9], Gen.Int[0, characters.Length - 1], Gen.Int[0, pieces.Length - 1]);
        step.Array[1, 40].Sample(
            steps =>
            {
                Reset();
                foreach (var (kind, who, what) in steps)
                {
                    Play(kind, characters[who], pieces[what]);
                    Assert.Equal(pieces.Order(), Free().Concat(characters.SelectMany(Worn)).Order());
                }
                Refuse();
                Assert.Equal(pieces.Order(), Free().Concat(characters.SelectMany(Worn)).Order());
            },
            iter: 1000, threads: 1);
    }

    private void Play(int kind, string who, string piece)
    {
        if (open.Count == 0 || kind == 0)
            open.Add((PlayerInventoryTransaction)rig.Inventory.BeginTransaction("equip"));
        Assert.True(rig.Inventory.TryGetMonster(who, out var shown));
        var (transaction, character) = (open[^1], shown.DeepClone());
        switch (kind)
        {
            case <= 4: PutOn(transaction, character, piece); break;
            case 5: transaction.Unequip(character, character.MainAccessory, false); break;
            case 6: transaction.UnequipAll(character, false); break;
            case 7: transaction.EquipAll(character, PlayerRig.Content, false); break;
            case 8: Agree(); break;
            default: Refuse(); break;
        }
    }

    private void PutOn(PlayerInventoryTransaction transaction, MonsterInstance character, string piece)
    {
        if (rig.Inventory.TryGetPostCard(piece, out var card))
            transaction.Equip(character, card, false);
        else if (rig.Inventory.TryGetAccessory(piece, out var accessory))
            transaction.Equip(character, accessory, false);
        else if (rig.Inventory.TryGetSubAccessory(piece, out var sub))
            transaction.Equip(character, new SubAccessoryInstanceDetails(30, character, sub, PlayerRig.Content), piece == "b1" ? 1 : 0, false);
        else if (rig.Inventory.TryGetSpirit(piece, out var spirit))
            transaction.Equip(character, spirit, piece[1] - '1', false);
    }

    /// <summary>The server refuses everything that was requested.</summary>
    private void Refuse()
    {
        open.ForEach(static x => x.Dispose());
        open.Clear();
    }

    /// <summary>The server does what the oldest transaction promised, so that nothing changes on the screens when that ends.</summary>
    private void Agree()
    {
        var (before, agreed) = (characters.Select(Worn).ToArray(), open[0]);
        Take<MonsterInstance>(agreed, "MonsterItem");
        Take<PostCardInstance>(agreed, "PostCardItem");
        Take<AccessoryInstance>(agreed, "AccessoryItem");
        Take<SubAccessoryInstance>(agreed, "SubAccessoryItem");
        Take<SpiritInstance>(agreed, "SpiritItem");
        rig.Player.CommonAccessoryData["SteelRing"] -= agreed.GetSpend("CommonAccessory", "SteelRing");
        rig.Player.CommonSubAccessoryData["SteelPerf"] -= agreed.GetSpend("CommonSubAccessory", "SteelPerf");
        agreed.Dispose();
        open.RemoveAt(0);
        Assert.Equal(before, characters.Select(Worn));
    }

    private void Take<T>(PlayerInventoryTransaction agreed, string item) where T : class
    {
        var changed = new HashSet<string>();
        agreed.GetSnapshotIDs<T>(changed);
        foreach (var id in changed)
        {
            if (agreed.GetSnapshot<T>(id) is { } now)
            {
                rig.Give(now);
                continue;
            }
            var news = new Incidentals();
            news.AddDeletedThing(item, "Item#me", id);
            rig.Tell(news);
        }
    }

    private IEnumerable<string> Free() =>
    [
        .. rig.Inventory.GetPostCards(false).Select(static x => x.ModelType), .. rig.Inventory.GetAccessories().Select(static x => x.ID),
        .. rig.Inventory.GetSubAccessories().Select(static x => x.ID), .. rig.Inventory.GetSpirits().Select(static x => x.ID),
    ];

    private IEnumerable<string> Worn(string who)
    {
        Assert.True(rig.Inventory.TryGetMonster(who, out var x));
        string?[] worn = [x.PostCard?.ModelType, x.MainAccessory?.ID, .. (x.SubAccessories ?? []).Select(static y => y?.ID),
            .. (x.Spirit ?? []).Select(static y => y?.ID)];
        return [.. worn.OfType<string>()];
    }

    private void Reset()
    {
        Refuse();
        rig.Player.PostCardData.Clear();
        rig.Player.AccessoryData.Clear();
        rig.Player.SubAccessoryData.Clear();
        rig.Player.SpiritData.Clear();
        rig.Give([.. characters.Select(static x => new MonsterInstance { ModelType = x })]);
        rig.Give(
            new PostCardInstance { ModelType = "PCAshmere" }, new PostCardInstance { ModelType = "PCWesLastLamp" },
            new AccessoryInstance { ModelType = "DragonRing", ID = "r1" },
            new AccessoryInstance { ModelType = "DragonRing", ID = "r2", BattleStatTrackIndex = 3 },
            new SubAccessoryInstance { ModelType = "DragonPerf", ID = "p1" }, new SubAccessoryInstance { ModelType = "DragonBroc", ID = "b1" },
            new SpiritInstance { ModelType = "SpiritCandleR3", ID = "s1" }, new SpiritInstance { ModelType = "SpiritKettleR1", ID = "s2" },
            new SpiritInstance { ModelType = "SpiritCandleR9", ID = "s3" });
        rig.Tell(new() { CommonEQ = new() { CommonAccessories = new() { ["SteelRing"] = 2 }, CommonSubAccessories = new() { ["SteelPerf"] = 1 } } });
    }
}
