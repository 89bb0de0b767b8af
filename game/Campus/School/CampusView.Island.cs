using Duskmere;

namespace Nightlore;

/// <summary>What the island does for the screen.</summary>
public sealed partial class CampusView
{
    private void OnBuildingBuilt(string name)
    {
    }

    private void HandleInitialCampusResponse(CampusResponse response)
    {
        if (response.Payout is { TimePassed: > LongAbsence } && ViewModel.DoneInitialTutorial())
            return;
    }
}
