using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A character who was at the camp, with its new friendship.</summary>
public sealed record CampusCamper(string Character, int Level, float Progress)
{
    public string Face => "HSSFace_" + Character;
}

/// <remarks>User objects: the <see cref="CampusTimePayout"/>, the names of the campers, and the hours.</remarks>
public sealed class CampusCampResultView : UICanvasComponentView<CampusCampResultViewModel>
{
    private const int MostLines = 2;

    [Authored] private GridView grid = null!;
    [Authored] private PackageItemDataContentProvider things = null!;
    [Authored] private LayoutElement? window;
    [Authored] private AudioClip? gaugeClip;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(
            GetUserObjectOrDefault<CampusTimePayout>(userObjects, 0) ?? new() { Capital = [0], Inspiration = [0] },
            GetUserObjectOrDefault<List<string>>(userObjects, 1) ?? [],
            GetUserObjectOrDefault<long>(userObjects, 2),
            gaugeClip);
        RewardsLootView.Fit(grid, things.Count, window, MostLines);
    }
}

[DefaultListElement(typeof(CampusCamperElement))]
public sealed class CampusCamperContentProvider : ListModelContentProvider<CampusCamper>;

public sealed class CampusCamperElement : ListElementT<CampusCamper>;
