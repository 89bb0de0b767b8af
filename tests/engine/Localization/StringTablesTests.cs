using System.Globalization;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class StringTablesTests
{
    [Theory]
    [InlineData("ja-JP", "ja")]
    [InlineData("zh-HK", "zh-TW")]
    [InlineData("zh-Hant-MO", "zh-TW")]
    [InlineData("zh-Hans-HK", "zh-CN")]
    [InlineData("zh-SG", "zh-CN")]
    [InlineData("sv-SE", null)]
    [InlineData("", null)]
    public void The_game_begins_in_the_systems_language_or_the_nearest(string system, string? expected)
    {
        using var host = new Host();
        Assert.Equal(expected, host.Part<StringTables>().FindNearest(system)?.Code);
    }

    /// <summary>As on a system for which .NET was told to do without languages.</summary>
    [Fact]
    public void Plurals_agree_also_where_no_culture_is_known()
    {
        using var host = new Host();
        var english = new Locale("en", "English", CultureInfo.InvariantCulture);
        Assert.Equal("1 place, 2 places", host.Part<StringTables>().Formatter
            .Format("{0} {0:plural:place|places}, {1} {1:plural:place|places}", new object?[] { 1, 2 }, english, escapes: false));
    }
}
