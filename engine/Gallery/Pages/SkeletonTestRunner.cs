using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Plays the chosen moves of a figure one after the other, again and again. The mouse wheel or two fingers zoom.</summary>
public sealed class SkeletonTestRunner : Component, IScroll, IPointerDown, IPointerUp, IDrag
{
    private const float ZoomPerNotch = 0.05f;
    private const float ZoomPerUnit = 0.001f;
    private const float SmallestZoom = 0.05f;
    private const float LargestZoom = 5;

    [Authored] private List<Skeleton> skeletonDataAssets = [];
    [Authored] private SkeletonAnimation animation = null!;
    [Authored] private Dropdown dropdownTemplate = null!;
    [Authored] private Dropdown skeletonDropdown = null!;
    [Authored] private Dropdown skinsDropdown = null!;
    [Authored] private TextField mixInput = null!;
    [Authored] private Transform dropdownListParent = null!;

    private readonly List<Dropdown> dropdowns = [];
    private readonly List<PointerEvent> fingers = [];
    private Routine? animationRoutine;
    private float mixDuration;
    private float mouseWheelZoom = 1;

    [Wired]
    public void AddNewDropdown()
    {
        ShowButtons(add: false, delete: false);
        dropdowns.Add(ObjectCopier.Copy(dropdownTemplate, dropdownListParent));
        ShowButtons(add: true, delete: true);
        RestartAnimation();
    }

    [Wired]
    public void RemoveDropdown()
    {
        if (dropdowns.Count > 0)
        {
            dropdowns[^1].SceneObject.Destroy();
            dropdowns.RemoveAt(dropdowns.Count - 1);
        }
        ShowButtons(add: true, delete: dropdowns.Count > 0);
        RestartAnimation();
    }

    /// <summary>Called when the player has chosen another move.</summary>
    [Wired]
    public void OnDropdownChange(int choice) => RestartAnimation();

    /// <summary>Called when the player has chosen another figure.</summary>
    [Wired]
    public void OnAnimationDropdownChange(int choice)
    {
        StopRoutine(animationRoutine);
        animation.Skeleton = skeletonDataAssets[choice];
        mouseWheelZoom = 1;
        Zoom();
        ShowFigure();
    }

    [Wired]
    public void OnSkinDropdownChange(int choice) => animation.Skin = animation.Skeleton!.Skins[choice];

    /// <summary>Text that isn't a positive number counts as 0 seconds.</summary>
    [Wired]
    public void OnMixDurationUpdate()
    {
        mixDuration = float.TryParse(mixInput.Text, CultureInfo.InvariantCulture, out var seconds) && seconds > 0 ? seconds : 0;
        RestartAnimation();
    }

    /// <summary>The figure's size has limits, but the zoom value continues to change beyond them.</summary>
    public void OnScroll(PointerEvent e)
    {
        mouseWheelZoom += e.ScrollDelta.Y * ZoomPerNotch;
        Zoom();
    }

    public void OnPointerDown(PointerEvent e) => fingers.Add(e);

    public void OnPointerUp(PointerEvent e) => fingers.Remove(e);

    public void OnDrag(PointerEvent e)
    {
        if (fingers.Count != 2)
            return;
        var other = fingers.Find(x => x != e)!.Position;
        mouseWheelZoom += (Vector2.Distance(e.Position, other) - Vector2.Distance(e.Position - e.Delta, other)) * ZoomPerUnit;
        Zoom();
    }

    protected override void OnStarted()
    {
        skeletonDropdown.SetOptions(skeletonDataAssets.Select(static x => x.Name));
        animation.Skeleton ??= skeletonDataAssets[0];
        ShowButtons(add: true, delete: false);
        ShowFigure();
    }

    private void ShowFigure()
    {
        foreach (var dropdown in dropdowns.Prepend(dropdownTemplate))
            dropdown.SetOptions(animation.Moves.Names);
        var skins = animation.Skeleton!.Skins;
        skinsDropdown.SceneObject.SetActive(skins.Count > 1);
        skinsDropdown.SetOptions(skins);
        if (skins.Count > 0)
            animation.Skin = skins[skinsDropdown.Value];
        RestartAnimation();
    }

    private void RestartAnimation()
    {
        StopRoutine(animationRoutine);
        animation.Play(null);
        animationRoutine = StartRoutine(AnimationRunner());
    }

    private IEnumerator AnimationRunner()
    {
        while (true)
        {
            foreach (var dropdown in dropdowns.Prepend(dropdownTemplate).ToArray())
            {
                var play = animation.Play(dropdown.Options[dropdown.Value], mixSeconds: mixDuration);
                while (!play.IsComplete)
                    yield return null;
            }
        }
    }

    /// <summary>Sets which buttons the last dropdown shows: only the last one can be deleted or followed by another.</summary>
    private void ShowButtons(bool add, bool delete)
    {
        var last = (dropdowns.Count > 0 ? dropdowns[^1] : dropdownTemplate).Transform;
        last.Find("Add")!.SceneObject.SetActive(add);
        last.Find("Delete")!.SceneObject.SetActive(delete);
    }

    private void Zoom()
    {
        var zoom = Math.Clamp(mouseWheelZoom, SmallestZoom, LargestZoom);
        animation.Transform.LocalScale = new(zoom, zoom, 1);
    }
}
