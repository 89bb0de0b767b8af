using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Creates one of several small figures at random.</summary>
public sealed class ChibiRandomSpawner : ObservableComponent
{
    [Authored] private List<AssetReference<SceneObject>> assets = [];

    /// <summary>Its animation until a controller moves it.</summary>
    [Authored] private string animationName = "";

    private AssetReference<SceneObject>? asset;
    private string? character;

    /// <summary>Whom it has created: the name of the template. Null until then.</summary>
    public string? Character { get => character; private set => SetProperty(ref character, value); }

    protected override void OnAwake()
    {
        if (assets.Count > 0)
            LoadRandomAssetAsync(DestroyToken).Forget();
    }

    protected override void OnBindingDestroyed() => asset?.ReleaseAsset();

    private async Task LoadRandomAssetAsync(CancellationToken cancel)
    {
        asset = assets[Host.Random.Next(assets.Count)];
        var template = await asset.LoadOrGetAsync().WaitAsync();
        if (cancel.IsCancellationRequested || template is null)
            return;
        var figure = ObjectCopier.Copy(template, Transform);
        if (animationName.Length > 0)
            figure.GetComponentInChildren<SkeletonAnimation>()?.Play(animationName, loops: true);
        Character = template.Name;
    }
}
