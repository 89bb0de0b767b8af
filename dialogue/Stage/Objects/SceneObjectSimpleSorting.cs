/*
 * Lets several renderers be sorted like a single one: setters write to the whole list, getters ask
 * the first renderer, and an empty list reads as 0 or as an empty name.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Sorts several renderers as one.</summary>
public sealed class SceneObjectSimpleSorting : Component, ISceneObjectSorting
{
    [Authored] private List<WorldRenderer> renderers = [];

    /// <summary>
    /// Orders of 3 and 5 read as 3; setting 4 makes both 4, and their difference is gone.
    /// </summary>
    public int SortingOrder
    {
        get => renderers.Count > 0 ? renderers[0].SortingOrder : 0;
        set => renderers.ForEach(x => x.SortingOrder = value);
    }

    public int SortingLayerID
    {
        get => renderers.Count > 0 ? renderers[0].SortingLayer : 0;
        set => renderers.ForEach(x => x.SortingLayer = value);
    }

    public string SortingLayer
    {
        get => renderers.Count > 0 ? SortingLayers.NameOf(SortingLayerID) : "";
        set => SortingLayerID = SortingLayers.Find(value);
    }
}
