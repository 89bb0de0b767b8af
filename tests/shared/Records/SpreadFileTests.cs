using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class SpreadFileTests
{
    [Fact]
    public void The_parts_of_a_file_read_as_one_and_a_clash_is_named()
    {
        var folder = Directory.CreateTempSubdirectory("spread");
        try
        {
            Write("Presets.json", """{ "BGM": { "Home": 1 } }""");
            Write("Presets.Stage.json", """{ "BGM": { "Wind": 2 }, "FX": { "Snow": 3 } }""");
            Write("PresetsOther.json", """{ "BGM": 4 }""");
            Assert.Equal("""{"BGM":{"Home":1,"Wind":2},"FX":{"Snow":3}}""", SpreadFile.Read(Path.Combine(folder.FullName, "Presets.json")));

            Write("Presets.Text.json", """{ "BGM": { "Home": 5 } }""");
            var mistake = Assert.Throws<ContentException>(() => SpreadFile.Read(Path.Combine(folder.FullName, "Presets.json")));
            Assert.Contains("Presets.Text.json: \"Home\"", mistake.Message);
        }
        finally
        {
            folder.Delete(recursive: true);
        }

        void Write(string file, string text) => File.WriteAllText(Path.Combine(folder.FullName, file), text);
    }
}
