/*
 * Shows the small skeleton of the character whose name is bound to it and loops its move. Each new
 * value clears the figure and cancels the former load before another starts; an empty or unknown
 * name leaves the place empty.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The small figure of a character, for places where one may stand. It needs a SkeletonAnimation beside it.</summary>
public sealed class ChibiFigure : BoundWidget<string>
{
    /// <summary>The name of a character, or of a card without one.</summary>
    [Authored] private PropertyBindingReference<string> m_Character = new();
    [Authored] private string m_Move = "idle";
    [Inject] private IAssetCatalogService assetCatalogService = null!;
    [Inject] private IModelContainerProviderEnumerable<Monster> catalogue = null!;
    private readonly LatestTask load = new();

    protected override PropertyBindingReference<string> Reference => m_Character;

    protected override void OnValue(string? value)
    {
        load.Cancel();
        var figure = GetComponent<SkeletonAnimation>()!;
        figure.Skeleton = null;
        // The && binds tighter than the ||, so a character's name needs a visible card, while a
        // card's own name finds even a hidden one. The first match in the catalogue wins.
        if (!string.IsNullOrEmpty(value) && catalogue.AllModels().FirstOrDefault(x => x.Visible && x.CharacterName == value || x.Name == value) is { } card)
            ShowAsync(figure, card.Name, load.Begin(DestroyToken)).Forget();
    }

    protected override void OnDestroyed()
    {
        load.Cancel();
        base.OnDestroyed();
    }

    private async Task ShowAsync(SkeletonAnimation figure, string card, CancellationToken cancel)
    {
        var scope = assetCatalogService.GetScope(SceneObject) ?? throw new InvalidOperationException($"Nobody above {Name} owns assets.");
        var skeleton = await scope.LoadAssetAssetAsync<Skeleton>("Small" + card);
        // A load may end after a newer value has come; this check keeps its skeleton from
        // replacing the newer one.
        if (cancel.IsCancellationRequested || skeleton is null)
            return;
        figure.Skeleton = skeleton;
        figure.Play(m_Move, loops: true);
    }
}
