/*
 * Fills a copied map world with walking figures and passes touch input to its camera controller on
 * each update. OnCreated must copy the world before it adds figures, because Add parents them to
 * that copy.
 */
using Nightlore.Engine;

namespace Brindle;

public sealed class MapPageView : Component
{
    [Authored] private List<Skeleton> people = [];
    [Authored] private List<Skeleton> cats = [];
    [Authored] private SceneObject world = null!;
    [Authored] private SceneObject person = null!;
    [Authored] private SceneObject cat = null!;

    private SceneObject? shown;
    private CampusCameraController map = null!;

    protected override void OnCreated()
    {
        Transform.Parent!.Parent!.Find("Backdrop")!.SceneObject.SetActive(false);
        shown = ObjectCopier.Copy(world, null);
        map = shown.GetComponent<CampusCameraController>()!;
        // The index wraps, so each person is added twice.
        for (var i = 0; i < people.Count * 2; i++)
            Add(person, people[i % people.Count]);
        foreach (var coat in cats)
            Add(cat, coat);
    }

    protected override void OnUpdate() => map.HandleTouchInput();

    /// <summary>
    /// The world was copied without a parent, so it has to be destroyed here explicitly.
    /// </summary>
    protected override void OnDestroyed() => shown?.Destroy();

    private void Add(SceneObject template, Skeleton figure)
    {
        var walker = ObjectCopier.Copy(template, shown!.Transform);
        walker.GetComponent<SkeletonRenderer>()!.Player.Skeleton = figure;
        // Starts lie within 6 units of the centre across and 4 up or down.
        walker.Transform.Position = new(Host.Random.NextSingle() * 12 - 6, Host.Random.NextSingle() * 8 - 4, 0);
    }
}
