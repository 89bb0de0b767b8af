using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class NeighbourLineTests
{
    [Theory]
    [InlineData(Handwriting.AsWritten, "Well done, {1}.", "Well done, Pip {2}.")]
    [InlineData(Handwriting.WithoutStop, "Well done, {1}.", "Well done, Pip {2}")]
    [InlineData(Handwriting.Small, "Well done, {1}.", "well done, Pip {2}")]
    [InlineData(Handwriting.TrailingOff, "おめでとう、{1}。", "おめでとう、Pip {2}…")]
    [InlineData(Handwriting.TrailingOff, "Tea. Then bed.", "Tea. Then bed.")]
    [InlineData(Handwriting.Small, "Is it late?", "is it late?")]
    public void Everybody_writes_the_same_line_in_a_way_of_their_own(Handwriting hand, string text, string written) =>
        Assert.Equal(written, NeighbourLine.Write(text, [$"{hand}", "Pip {2}", "20"], "…"));
}
