/*
 * Loads the island template, builds the campus from it and uses the view model as the school
 * behind it. Initialization starts the loading without waiting for it, so the view may be
 * destroyed in the meantime; that is why IsDestroyed is checked after each await.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The island with everything built and a full school, without a server.</summary>
public sealed class IslandView : UICanvasView<IslandViewModel>
{
    [Authored] private Transform purse = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    /// <summary>
    /// Null until the template has loaded, and for good if loading fails or the view goes first.
    /// </summary>
    public CampusController? Campus { get; private set; }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        OpenAsync().Forget();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // The campus is destroyed explicitly along with the view; it may still be null if loading
        // never finished.
        Campus?.SceneObject.Destroy();
    }

    private async Task OpenAsync()
    {
        var template = await ViewModel.LoadAssetAssetAsync<SceneObject>("Island/Island");
        if (template is null || IsDestroyed)
            return;
        Campus = ViewModel.InstantiatorBuild(template).Instantiate()!.GetComponent<CampusController>()!;
        await Campus.InitializeAsync(ViewModel, purse, purse, purse, DestroyToken);
        if (!IsDestroyed)
            Campus.InitializeFlyingCat(wasSpawned: true, 8);
    }
}
