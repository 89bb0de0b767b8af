/*
 * Pins how HouseTexts.Tidy curves typed quotes by what stands beside them: a mark after a letter
 * or digit closes.
 */
using Xunit;

namespace Nightlore.Tests.Houses;

public sealed class HouseTextsTests
{
    /// <summary>
    /// In the last row the space at the end must go too.
    /// </summary>
    [Theory]
    [InlineData("""Read the "rules".""", "Read the “rules”.")]
    [InlineData("""他说"晚安"。""", "他说“晚安”。")]
    [InlineData("Don't touch the 'cook's soup'!", "Don’t touch the ‘cook’s soup’!")]
    [InlineData("Tea 'til it's late", "Tea ’til it’s late")]
    [InlineData("""A 6" fish """, "A 6” fish")]
    public void Typed_quotes_open_and_close(string typed, string shown) => Assert.Equal(shown, HouseTexts.Tidy(typed));
}
