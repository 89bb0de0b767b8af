using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

public sealed partial class CampusBuildViewModel(IPopupFactory popups, INetworkService network, CampusService campus)
    : VisualViewModelBase, IRecipient<CampusServiceMessage>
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
        return building is CampusClassroom && rooms > 0
            ? MathF.Round((1 - ClientCampus.ScalorForClassroomCount(rooms + 1) / ClientCampus.ScalorForClassroomCount(rooms)) * 100) : 0;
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
