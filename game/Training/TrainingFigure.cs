using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The small figure of a character. It jumps for joy while the character is being improved, and stands idle otherwise.</summary>
public sealed class TrainingFigure : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_NameBinding = new();
    [Authored] private PropertyBindingReference<bool> m_TrainingBinding = new();
    [Inject] private IAssetCatalogService assetCatalogService = null!;
    private readonly LatestTask load = new();

    protected override PropertyBindingReference<string> Reference => m_NameBinding;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_TrainingBinding.Bind(this, Play);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        m_TrainingBinding.Unbind(Play);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        load.Cancel();
    }

    protected override void OnValue(string? name) => ShowAsync(name, load.Begin(DestroyToken)).Forget();

    private async Task ShowAsync(string? name, CancellationToken cancel)
    {
        var figure = GetComponent<SkeletonAnimation>()!;
        var skeleton = string.IsNullOrEmpty(name) || assetCatalogService.GetScope(SceneObject) is not { } scope
            ? null
            : await scope.LoadAssetAssetAsync<Skeleton>("Small" + name);
        if (cancel.IsCancellationRequested)
            return;
        figure.Skeleton = skeleton;
        Play(m_TrainingBinding.GetValue());
    }

    private void Play(bool isTraining)
    {
        if (GetComponent<SkeletonAnimation>() is { Skeleton: not null } figure)
            figure.Play(isTraining ? "Jump" : "Idle", loops: true, mixSeconds: 0.15f);
    }
}
