using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Records;

public sealed class ContentFolderTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("content").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Records_are_named_by_their_keys()
    {
        Write("Monster.json", """{"CharWesAcademy":{"Rarity":"SSR","Element":"Dark","New":1},"monOwl":{"Name":"Hawk"}}""");
        var content = new ContentFolder(folder);

        Assert.Equal((MonsterRarity.SSR, "CharWesAcademy"), (content.Get<Monster>("CharWesAcademy")!.Rarity, content.Find("CharWesAcademy")!.Name));
        Assert.Equal(["CharWesAcademy", "monOwl"], content.GetAll<Monster>().Select(monster => monster.Name));
        Assert.Null(content.GetProvider<Monster>().Get("Hawk"));
    }

    [Theory]
    [InlineData("""{"monOwl":{"Rarity":"R"},"monHawk":{"Rarity":"Best"}}""", "$.monHawk.Rarity")]
    [InlineData("""{"monOwl":null}""", "\"monOwl\"")]
    [InlineData("""{"monOwl":{}""", "line 1")]
    public void A_mistake_names_its_file_and_its_place(string json, string place)
    {
        Write("Monster.json", json);

        var mistake = Assert.Throws<ContentException>(() => new ContentFolder(folder).Get<Monster>("monOwl"));

        Assert.StartsWith("Monster.json", mistake.Message);
        Assert.Contains(place, mistake.Message);
    }

    [Fact]
    public void A_missing_file_is_named() =>
        Assert.Contains("Spirit.json", Assert.Throws<ContentException>(() => new ContentFolder(folder).Get<Spirit>("Owl")).Message);

    private void Write(string file, string json) => File.WriteAllText(Path.Combine(folder, file), json);
}
