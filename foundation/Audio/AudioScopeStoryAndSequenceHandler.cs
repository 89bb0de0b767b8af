using Nightlore.Engine;

namespace Brindle;

/// <summary>Whoever runs stories knows the scope in which the current one is heard.</summary>
public interface IStoryAudio
{
    /// <summary>None while no story runs.</summary>
    IAudioScope? CurrentAudioScope { get; }
}

/// <summary>A screen that shows a story or a film. Those above it share its sound.</summary>
public interface IStoryOrSequenceView : IVisualBase;

/// <summary>
/// Lets a screen of a story be heard with the rest of the story: in the scope of the story that runs, of the lowest story screen, or in one of its own.
/// </summary>
public sealed class AudioScopeStoryAndSequenceHandler : Component
{
    [Inject] private IAudioManager audioManager = null!;
    [Inject] private IPopupFactory popupFactory = null!;
    [Inject] private IStoryAudio storyAudio = null!;
    private IAudioScope? audioScope;

    public bool HasScope => audioScope is not null;

    /// <summary>The scope ends with its last owner, so nobody releases it here.</summary>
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
