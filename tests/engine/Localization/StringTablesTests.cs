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
}
