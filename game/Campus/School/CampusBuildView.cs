using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

/// <param name="Cost">What it costs to build.</param>
/// <param name="LossOfOthers">How much less the other classrooms will earn, in percent.</param>
public sealed record CampusBuildingBuildViewModel(CampusBuilding Building, int BuiltLevel, bool CanBuild, string Cost, float LossOfOthers)
{
    private const float LeastShown = 0.1f;

    public bool IsBuilt => BuiltLevel > 0;

    /// <summary>The bonus of an object at this level, as text; empty if it rounds to nothing.</summary>
    public string Adds =>
        Building is CampusObject thing && CampusObjectModel.BonusAt(thing, Math.Max(1, BuiltLevel - thing.LevelOffset)) is >= LeastShown and var bonus
            ? string.Create(CultureInfo.InvariantCulture, $" +{bonus}%")
            : "";
    public bool DividesEarnings => !IsBuilt && LossOfOthers > 0;
    public bool NotBuildable => !IsBuilt && !CanBuild;
    public bool IsOffered => !IsBuilt;
    public string NameKey => Building.Name;
    public string AboutKey => $"{Building.Name}About";
    public string Picture => Building.ThumbnailAddress;
    public string PerkKey => Building.PerkKey;
}

/// <remarks>User object: a callback that gets the name of the new building.</remarks>
public sealed class CampusBuildView : UICanvasComponentView<CampusBuildViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(userObjects is [Action<string> built, ..] ? built : null);
}

[DefaultListElement(typeof(CampusBuildingListElement))]
public sealed class CampusBuildingContentProvider : ListModelContentProvider<CampusBuildingBuildViewModel>;

public sealed class CampusBuildingListElement : ListElementT<CampusBuildingBuildViewModel>
{
    [Nightlore.Engine.Authored] private PropertyBindingReference<IRelayCommand<string>> m_BuildCommand = new("");

    [Nightlore.Engine.Wired]
    public void DoBuild()
    {
        if (Item is { CanBuild: true } && m_BuildCommand.GetValueNoBinding(this) is { } command)
            command.Execute(Item.Building.Name);
    }
}
