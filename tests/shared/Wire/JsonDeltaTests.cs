using System.Text.Json.Nodes;
using CsCheck;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Wire;

public class JsonDeltaTests
{
    private static readonly Gen<string> json = Gen.Recursive<string>((depth, inner) => depth > 3
        ? AnyOf("null", "0", "1", "\"a\"", "true", "[]", "{}")
        : Gen.OneOf(
            AnyOf("null", "0", "2", "\"b\"", "[]", "{}"),
            inner.Array[0, 4].Select(x => $"[{string.Join(',', x)}]"),
            Gen.Select(AnyOf("x", "y", "z"), inner).Array[0, 3]
                .Select(x => $"{{{string.Join(',', x.DistinctBy(y => y.Item1).Select(y => $"\"{y.Item1}\":{y.Item2}"))}}}")));

    [Fact]
    public void A_tree_and_its_difference_make_the_later_tree() => Gen.Select(json, json).Sample((former, later) =>
    {
        var (before, after) = (JsonNode.Parse(former), JsonNode.Parse(later));
        var difference = JsonDelta.Between(before, after);
        Assert.Equal(JsonNode.DeepEquals(before, after), difference is null);
        Assert.True(JsonNode.DeepEquals(after, JsonDelta.Apply(before, difference is null ? null : JsonNode.Parse(difference.ToJsonString()))));
        Assert.True(JsonNode.DeepEquals(before, JsonNode.Parse(former)));
    }, iter: 5000);

    /// <summary>Needed because other programs read the format, too.</summary>
    [Theory]
    [InlineData("""{"a":1,"b":[5],"c":2}""", """{"a":2,"b":[5],"d":3}""", """{"a":[1,2],"c":[2,0,0],"d":[3]}""")]
    [InlineData("""[{"a":1},{"a":2}]""", """[{"a":1},{"a":3}]""", """{"_t":"a","1":{"a":[2,3]}}""")]
    [InlineData("""["x","y","z"]""", """["y","z"]""", """{"_t":"a","_0":["x",0,0]}""")]
    public void Differences_are_written_in_the_usual_way(string former, string later, string expected) =>
        Assert.Equal(expected, JsonDelta.Between(JsonNode.Parse(former), JsonNode.Parse(later))!.ToJsonString());

    [Theory]
    [InlineData("""{"Version":[1,2],"Castles":{"_t":"a","2":{"Owner":["x","y"]}}}""", "Version Castles/2/Owner")]
    [InlineData("""{"Log":{"_t":"a","_5":["gone",0,0],"_6":["",1,3],"5":["new"]}}""", "Log/5 Log/6")]
    [InlineData("{}", "")]
    public void Changes_are_named_once_each(string difference, string expected) =>
        Assert.Equal(expected, string.Join(' ', new DiffPatchChangesBuilder().FormatJson(difference)));

    [Fact]
    public void A_difference_that_patches_a_text_is_refused_whole() =>
        Assert.Throws<InvalidOperationException>(() => new DiffPatchChangesBuilder().FormatJson("""{"a":[1,2],"b":["@@ -1 +1 @@",0,2]}"""));

    private static Gen<string> AnyOf(params string[] values) => Gen.Int[0, values.Length - 1].Select(x => values[x]);
}
