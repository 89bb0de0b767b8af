using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The short names from the content folder. There is no home screen here, so its lines are read like any other story.</summary>
public sealed class FolderStoryPresets : IStoryPresetsSource
{
    public Task<StoryPresets> ReadAsync()
    {
        var presets = new Duskmere.ContentFolder(Path.Combine(Engine.ContentFolder.Find(), "data", "Prd6")).Read<StoryPresets>(ContentStoryPresets.FileName);
        presets.Headers![DialoguePresetDefaults.HomeTachiePresetKey] = presets.Headers[DialoguePresetDefaults.StoryEventPresetKey];
        return Task.FromResult(presets);
    }
}

/// <summary>There is no player's name here.</summary>
public sealed class SampleNames : IPlayerNameInputHandler
{
    public bool CanShowName() => true;

    public string GetPlayerFirstName() => Host.Current.Part<StringTables>().Get("UI", "StoryNewcomer");
}
