using System.Globalization;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class FormatterTests : IDisposable
{
    private static readonly long summer = new DateTimeOffset(new DateTime(2026, 7, 9, 12, 30, 0, DateTimeKind.Local)).ToUnixTimeSeconds();

    private readonly Host host = new();
    private readonly StringTables tables;

    public FormatterTests()
    {
        tables = host.Part<StringTables>();
        tables.SelectedLocale = tables.FindLocale("en")!;
        GameFormatters.Register(tables);
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void Experience_is_shown_as_the_level_that_it_reaches()
    {
        const long Xp = 54_321;
        string[] options = ["", "char", "hero", "guild", "equip,R5", "Equip,R12", "equip", "equip,Gold", "equip,4", "Char"];
        int[] levels = [Tables.CharLevel(Xp), Tables.CharLevel(Xp), Tables.HeroLevel(Xp), Tables.GuildLevel(Xp),
            Tables.SpiritLevel(Xp, Brindle.Battle.SpiritRarity.R5), Tables.SpiritLevel(Xp, Brindle.Battle.SpiritRarity.R12), 1, 1, 1, 1];
        Assert.Equal(levels.Select(x => x.ToString(CultureInfo.InvariantCulture)), options.Select(x => Format($"{{0:xplevel({x}):}}", Xp)));
        Assert.True(levels[0] > 1 && levels[0] != levels[2]);
        Assert.Equal("{0:xplevel(hero):}", Format("{0:xplevel(hero):}", "much"));
    }

    [Theory]
    [InlineData("en", "date", "7/9/2026")]
    [InlineData("en", "date|time", "7/9/2026 12:30 PM")]
    [InlineData("en", "", "7/9/2026")]
    [InlineData("en", "mddate", "July 9")]
    [InlineData("en", "chatdatetime", "7/9 12:30 PM")]
    [InlineData("ja", "chatdatetime", "07/09 12:30")]
    [InlineData("ja", "mddate", "7月9日")]
    public void Moments_are_shown_in_the_way_of_the_language(string language, string options, string expected)
    {
        tables.SelectedLocale = tables.FindLocale(language)!;
        var text = $"{{0:timestamp({options}):}}";
        Assert.Equal(expected, Format(text, summer).Replace('\u202f', ' '));
        Assert.Equal(expected, Format(text, summer.ToString(CultureInfo.InvariantCulture)).Replace('\u202f', ' '));
    }

    [Fact]
    public void A_chat_leaves_out_the_date_of_today()
    {
        var clock = new ManualClock();
        Clock.Current = clock;
        Assert.DoesNotContain("/", Format("{0:timestamp(chatdatetime):}", clock.Seconds));
        Assert.Contains("/", Format("{0:timestamp(chatdatetime):}", clock.Seconds - 2 * 86_400));
        Assert.Equal("{0:timestamp(date):}", Format("{0:timestamp(date):}", true));
        Assert.Equal("{0:timestamp(date):}", Format("{0:timestamp(date):}", "soon"));
    }

    private string Format(string text, object value) => tables.Formatter.Format(text, new[] { value }, tables.SelectedLocale, escapes: false);
}
