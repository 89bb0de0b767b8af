using System.Text.Json;
using Brindle.Battle;

namespace Duskmere;

/// <summary>Reads what the content server publishes. A mistake is named with its file and its place.</summary>
public static class ContentFile
{
    public static T Read<T>(string file, string json)
    {
        try
        {
            return CommonUtils.Deserialize<T>(json) ?? throw new ContentException($"{file} is empty.");
        }
        catch (JsonException mistake)
        {
            throw new ContentException($"{file}, line {mistake.LineNumber + 1}, at {mistake.Path ?? "$"}: {mistake.Message}", mistake);
        }
    }

    /// <summary>A catalogue: an object whose keys are the records' names.</summary>
    public static Dictionary<string, T> ReadCatalogue<T>(string file, string json)
    {
        var records = Read<Dictionary<string, T>>(file, json);
        foreach (var (name, record) in records)
        {
            if (record == null) throw new ContentException($"{file}: \"{name}\" has no record.");
        }

        return records;
    }

    /// <summary>A catalogue whose file has a form of its own.</summary>
    public static Dictionary<string, T> ReadModelFile<TFile, T>(string file, string json)
        where TFile : ModelFile<T> =>
        Read<TFile>(file, json).BuildDictionary();
}
