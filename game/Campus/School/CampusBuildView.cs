using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <param name="Cost">What it costs to build.</param>
/// <param name="LossOfOthers">How much less the other classrooms will earn, in percent.</param>
public sealed record CampusBuildingBuildViewModel(CampusBuilding Building, int BuiltLevel, bool CanBuild, string Cost, float LossOfOthers)
{
    private const float LeastShown = 0.1f;

    public bool IsBuilt => BuiltLevel > 0;

    /// <summary>The bonus of an object at this level, as text; empty if it rounds to nothing.</summary>
    public string Adds => Building is CampusObject thing && CampusObjectModel.BonusAt(thing, Math.Max(1, BuiltLevel - thing.LevelOffset)) is >= LeastShown and var bonus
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

public sealed partial class CampusBuildViewModel(IPopupFactory popups, INetworkService network, CampusService campus) : VisualViewModelBase, IRecipient<CampusServiceMessage>
{
    private Action<string>? onBuild;
    private bool isBuilding;

    [ObservableProperty] private ListModel<CampusBuildingBuildViewModel> buildings = [];
    [ObservableProperty] private string capital = "";

    public void Initialize(Action<string>? onBuild)
    {
        this.onBuild = onBuild;
        RebuildList();
    }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.RegisterAll(this);
    }

    /// <summary>Updates the list as the funds grow. A building under construction keeps its place until the list closes.</summary>
    public void Receive(CampusServiceMessage message)
    {
        if (!isBuilding)
            RebuildList();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        onBuild = null;
    }

    /// <summary>Lists what can be built, the cheapest first, then what is already built.</summary>
    private void RebuildList()
    {
        Capital = CampusUtils.AmountArrayToFormattedString(campus.Capital, campus.CapitalIndex, capLowest: true);
        Buildings = [.. campus.AllBuildings.Where(x => campus.BuildPreReqMet(x.Name))
            .Select(x => new CampusBuildingBuildViewModel(x, campus.VisualLevelForBuilding(x.Name), campus.CanBuild(x.Name), x.BuildCost, LossThrough(x)))
            .OrderBy(static x => x.IsBuilt).ThenBy(static x => x.Building.BuildCost, new CampusFormattedStringComparer())];
    }

    private float LossThrough(CampusBuilding building)
    {
        var rooms = campus.AllClassroomData.Count();
        return building is CampusClassroom && rooms > 0 ? MathF.Round((1 - ClientCampus.ScalorForClassroomCount(rooms + 1) / ClientCampus.ScalorForClassroomCount(rooms)) * 100) : 0;
    }

    [RelayCommand]
    private async Task Build(string building)
    {
        if (isBuilding)
            return;
        isBuilding = true;
        try
        {
            if (await network.Do(new CampusRequest { Build = building }).FetchGoodAsync<CampusResponse>() is null)
                return;
            var built = onBuild;
            if (popups.FindTopPopup<IVisualBase>(x => x.ViewModelHandle == this) is { } view)
                await popups.CloseThisPopupAsync(view);
            built?.Invoke(building);
        }
        finally
        {
            isBuilding = false;
        }
    }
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
