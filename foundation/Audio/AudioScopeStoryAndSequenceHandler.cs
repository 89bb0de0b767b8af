using Nightlore.Engine;

namespace Brindle;

/// <summary>Provides the audio scope of the current story; implemented by the service that runs stories.</summary>
public interface IStoryAudio
{
    /// <summary>Null while no story runs.</summary>
    IAudioScope? CurrentAudioScope { get; }
}

/// <summary>A screen that shows a story or a film. Story screens above it share its sound.</summary>
public interface IStoryOrSequenceView : IVisualBase;

/// <summary>
/// Lets a screen of a story share the story's sound: it uses the scope of the story that runs, that of the lowest story screen, or a new one.
/// </summary>
public sealed class AudioScopeStoryAndSequenceHandler : Component
{
    [Inject] private IAudioManager audioManager = null!;
    [Inject] private IPopupFactory popupFactory = null!;
    [Inject] private IStoryAudio storyAudio = null!;
    private IAudioScope? audioScope;

    public bool HasScope => audioScope is not null;

    /// <summary>Adds this object to the owners of the shared scope. The scope ends with its last owner, so it isn't released here.</summary>
    public IAudioScope CreateOrReuseScopeFromStoryEventOrSequence()
    {
        audioScope = storyAudio.CurrentAudioScope ?? ScopeOfLowestStory() ?? NewScope();
        audioScope.AddOwner(SceneObject);
        return audioScope;
    }

    protected override void OnCreated()
    {
        if (!HasScope)
            CreateOrReuseScopeFromStoryEventOrSequence();
    }

    private IAudioScope? ScopeOfLowestStory()
    {
        var own = GetComponent<IVisualBase>();
        return audioManager.GetScope(popupFactory.FindBottomPopup<IStoryOrSequenceView>(x => !ReferenceEquals(x, own))?.SceneObject);
    }

    private IAudioScope NewScope() =>
        audioManager.CreateScope(GetComponent<IVisualBase>() is { } view ? popupFactory.GetStackDepthForPopup(view) : -1, SceneObject);
}
