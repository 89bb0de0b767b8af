using Duskmere;

namespace Nightlore;

/// <summary>Where the short names of stories come from: in the game from the server's content, on gallery pages from the folder.</summary>
public interface IStoryPresetsSource
{
    Task<StoryPresets> ReadAsync();
}

public sealed class ContentStoryPresets(JsonInvalidationService content) : IStoryPresetsSource
{
    public const string FileName = "StoryPresets.json";

    public async Task<StoryPresets> ReadAsync() =>
        await content.GetValidatedJson<StoryPresets>(FileName)
            ?? throw new IOException($"{FileName} can't be had: without it no story knows its actors and places.");
}
