using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets one of several small figures come, by chance, and none that walks beside it already.</summary>
public sealed class ChibiRandomSpawner : Component
{
    [Authored] private List<AssetReference<SceneObject>> assets = [];

    /// <summary>What it does until somebody leads it.</summary>
    [Authored] private string animationName = "";

    private AssetReference<SceneObject>? asset;

    protected override void OnCreated()
    {
        if (assets.Count > 0)
            LoadRandomAssetAsync(DestroyToken).Forget();
    }

    protected override void OnDestroyed() => asset?.ReleaseAsset();

    private async Task LoadRandomAssetAsync(CancellationToken cancel)
    {
        var beside = Transform.Parent?.SceneObject.GetComponentsInChildren<ChibiRandomSpawner>().Select(static x => x.asset?.RuntimeKey).ToHashSet() ?? [];
        var free = assets.FindAll(x => !beside.Contains(x.RuntimeKey));
        if (free.Count == 0)
            free = assets;
        asset = free[Host.Random.Next(free.Count)];
        var template = await asset.LoadOrGetAsync().WaitAsync();
        if (cancel.IsCancellationRequested || template is null)
            return;
        var figure = ObjectCopier.Copy(template, Transform);
        if (animationName.Length > 0)
            figure.GetComponentInChildren<SkeletonAnimation>()?.Play(animationName, loops: true);
    }
}
