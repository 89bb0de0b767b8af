using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

/// <summary>
/// Line-ups are written as "AB.C.." with A the strongest and a dot for an empty place; an asterisk locks one. The substitutes follow the bar,
/// and what is marked follows the arrow: L for a place in the line-ups, S for a substitute, C for a small figure.
/// </summary>
public sealed class TeamDetailsTests
{
    private static readonly string[] names =
        [.. PlayerRig.Content.GetAll<Monster>().Where(x => x.Visible && x.Rarity == MonsterRarity.SSR).Select(x => x.Name).Order(StringComparer.Ordinal)];

    private readonly TeamDetails team = new();
    private readonly PlatoonPage page = new();

    [Theory]
    // Two taps exchange the characters of two places.
    [InlineData("AB.... CDE... | FG", "L0 L7", "DB.... CAE... | FG")]
    [InlineData("AB.... CDE... | FG", "L0 L5", ".B...A CDE... | FG")]
    [InlineData("AB.... CDE... | FG", "L0 L0", "AB.... CDE... | FG")]
    [InlineData("AB.... CDE... | FG", "S0 L2", "ABF... CDE... | G")]
    [InlineData("AB.... CDE... | FG", "S1 L0", "GB.... CDE... | AF")]
    [InlineData("AB.... CDE... | FG", "L7 S0", "AB.... CFE... | DG")]
    [InlineData("AB.... CDE... | FG", "L3 S0", "AB.F.. CDE... | G")]
    [InlineData("AB.... CDE... | FG", "S0 S0", "AB.... CDE... | FG")]
    [InlineData("AB.... CDE... | FG", "S0 S1", "AB.... CDE... | FG > S1")]
    [InlineData("AB.... CDE... | FG", "L12 S2 C4", "AB.... CDE... | FG")]
    // A lock keeps its members, so the second tap only marks.
    [InlineData("AB.... CDE...* | FG", "L0 L7", "AB.... CDE...* | FG > L7")]
    [InlineData("AB.... CDE...* | FG", "L7 L0", "AB.... CDE...* | FG > L0")]
    [InlineData("AB.... CDE...* | FG", "S0 L9", "AB.... CDE...* | FG > L9")]
    [InlineData("AB.... CDE...* | FG", "L7 S0", "AB.... CDE...* | FG > S0")]
    [InlineData("AB.... CDE...* | FG", "L7 out", "AB.... CDE...* | FG")]
    [InlineData("AB.... CDE... | FG", "L7 lock1", "AB.... CDE...* | FG")]
    [InlineData("AB.... CDE... | FG", "L0 lock1 lock1", "AB.... CDE... | FG > L0")]
    // Small figures have places of their own.
    [InlineData("AB.... CDE... | FG", "C2 L2", "AB.... CDE... | FG > C2")]
    [InlineData("AB.... CDE... | FG", "C1 L0 C3 L0", "AB.... CDE... | FG & ...A")]
    [InlineData("AB.... CDE... | FG", "S1 C0 L6 C2", "AB.... CDE... | FG & G.C.")]
    // Whole line-ups.
    [InlineData("AB.... CDE... | FG", "L1 out", "A..... CDE... | BFG")]
    [InlineData("A.C..B DE.... | F", "L9 clear0", "...... DE.... | FACB > L9")]
    [InlineData("A.C..B DE.... | F", "L2 clear0", "...... DE.... | FACB")]
    [InlineData("ABCD..* EF.... G..... | H", "clearall", "ABCD..* ...... ...... | EFGH")]
    [InlineData("A.B.CD EF.... | GIH", "L7 fill0", "AGBHCD EF.... | I > L7")]
    [InlineData("A.B.CD* EF.... | GIH", "fill0 fill1", "A.B.CD* EFGHI. | ")]
    [InlineData("A.B.CD* .....E ...... | GIHFJKLM", "L0 fillall", "A.B.CD* FGHIJE KLM... | ")]
    [InlineData("NABCDE MF.... ...... | GHIJKL", "L0 best", "ABCDEF GHIJKL MN.... | ")]
    [InlineData("N.....* MF.... | GA", "best", "N.....* AFGM.. | ")]
    [InlineData("AB....* | ", "L0 best fillall", "AB....* |  > L0")]
    [InlineData("AB....* CD.... | E", "up1", "CD.... AB....* | E")]
    // A marked character stays marked in any place; a place that has moved is no longer marked.
    [InlineData("A.BCDE FG.... | HIJ", "S1 fill0", "AHBCDE FG.... | IJ > S0")]
    [InlineData("A.BCDE FG.... | HIJ", "S0 fill0", "AHBCDE FG.... | IJ")]
    [InlineData("AB.... CD.... | E", "L0 up1", "CD.... AB.... | E")]
    public void Every_deed_leaves_everybody_in_one_place_and_the_page_in_step(string before, string deeds, string after)
    {
        SetUp(before);
        foreach (var deed in deeds.Split(' '))
        {
            Do(deed);
            CheckPage();
        }
        Assert.Equal(after, Describe());
    }

    /// <summary>The first four characters begin a fight.</summary>
    [Theory]
    [InlineData("ACBDEF GH.... | I", false)]
    [InlineData("ABCEDF GH.... | ", true)]
    [InlineData("...... BCD... | A", true)]
    [InlineData("BC.... D..... A.....* | ", false)]
    [InlineData("BC....* A..... | ", false)]
    [InlineData("...... | A", false)]
    public void Who_is_stronger_than_those_in_front_and_free_to_change_places_is_noticed(string people, bool isNoticed)
    {
        SetUp(people);
        Assert.Equal(isNoticed, team.HasStrongerBehind());
    }

    [Fact]
    public void A_marked_place_waits_for_somebody_unless_its_lineup_is_locked()
    {
        SetUp("AB.... CD.... | EF");
        Do("L0");
        Assert.True(team.HasOpenPlace);
        Do("S0");
        Assert.False(team.HasOpenPlace);
        Do("lock1");
        Do("L6");
        Assert.False(team.HasOpenPlace);
    }

    [Fact]
    public void A_mark_behind_the_end_of_a_list_is_none()
    {
        SetUp("A..... | BC");
        Do("S1");
        team.SetSubs([team.Subs[0]]);
        Assert.Equal((-1, false), (team.SubSelectedIndex, team.CanMoveBoyToSubs));
        Do("L1");
        Assert.Equal("A..... | B > L1", Describe());

        Assert.True(team.CanFillAll);
        team.ToggleLock(0);
        Assert.False(team.CanFillAll || team.CanFill(0) || team.CanClear(0) || team.CanClearAll);
    }

    [Fact]
    public void Powers_that_the_server_told_take_the_place_of_the_computed_ones()
    {
        SetUp("AB.... C..... | ");
        team.OverrideMobPowers = new() { [names[0]] = 5, [names[2]] = 7 };
        Assert.Equal([5 + Power('B'), 7], team.Lineups.Select(static x => x.Power));
        Assert.Equal(12 + Power('B'), team.Power);
    }

    private static long Power(char who) => 10_000 - (who - 'A') * 100;

    private static MonsterInstanceDetails Make(char who) =>
        new(30, new() { ModelType = names[who - 'A'] }, PlayerRig.Content, null, Power(who));

    private static string Letters(IEnumerable<MonsterInstanceDetails?> people) =>
        string.Concat(people.Select(static x => x is null ? '.' : (char)('A' + Array.IndexOf(names, x.ModelType))));

    private void SetUp(string text)
    {
        var (lineups, subs) = (text.Split('|')[0].Trim().Split(' '), text.Split('|')[1].Trim());
        team.SetPlatoonPage(page);
        team.SetLineups(lineups.Select(static x => new PlatoonLineupInstanceDetails(30, PlayerRig.Content)
        {
            Locked = x.EndsWith('*'), Instances = [.. x.TrimEnd('*').Select(static y => y == '.' ? null : Make(y))],
        }));
        team.SetSubs(subs.Select(Make));
        for (var i = 0; i < lineups.Length; i++)
        {
            team.UpdatePageLineup(i);
            page.SetLock(i, team.Lineups[i].Locked);
        }
    }

    private void Do(string deed)
    {
        var number = int.TryParse(deed.AsSpan().TrimStart("CLSabcdefghijklmnopqrstuvwxyz"), out var found) ? found : -1;
        switch (deed[..^(number < 0 ? 0 : $"{number}".Length)])
        {
            case "L": team.Select(new(SelectionGroupType.Platoon, number), null, null); break;
            case "S": team.Select(TeamSelection.SelectSub(number), null, null); break;
            case "C": team.Select(new(SelectionGroupType.Chibi, number), null, null); break;
            case "out": team.MoveBoyToSubs(); break;
            case "lock": team.ToggleLock(number); break;
            case "clear": team.Clear(number); break;
            case "clearall": team.ClearAll(); break;
            case "fill": team.Fill(number); break;
            case "fillall": team.FillAll(null, null); break;
            case "best":
                team.OptimizeAll(null, null);
                break;
            case "up": team.SwapLineups(number, number - 1); break;
            default: throw new ArgumentException($"Nobody knows how to do '{deed}'.");
        }
    }

    private string Lineups() => string.Join(' ', team.Lineups.Select(static x => Letters(x.Instances) + (x.Locked ? "*" : "")));

    private string Describe()
    {
        var text = Lineups() + " | " + Letters(team.Subs);
        if (team.Chibis.Exists(static x => x is not null))
            text += " & " + Letters(team.Chibis);
        return team.Selection.Group == SelectionGroupType.None ? text : $"{text} > {"-LSC"[(int)team.Selection.Group]}{team.Selection.Index}";
    }

    private void CheckPage()
    {
        for (var i = 0; i < team.Lineups.Count; i++)
        {
            var (lineup, saved) = (team.Lineups[i], page.GetPlatoon(i)!);
            Assert.Equal(lineup.Instances.OfType<MonsterInstanceDetails>().Select(static x => x.ModelType), saved.Mobs);
            Assert.Equal(lineup.Locked, saved.Lock);
            Assert.Equal(lineup.Instances.Sum(static x => x?.Power ?? 0), lineup.Power);
        }
        Assert.Equal((team.Lineups.Sum(static x => x.Power), team.Lineups.Sum(static x => x.MobCount)), (team.Power, team.MobCount));
    }
}
