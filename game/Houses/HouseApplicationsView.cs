using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A player or neighbour who has applied to the house.</summary>
public sealed record GuildApplicantViewModel(UserDataIncidental UserData, long TotalPower)
{
    public string Name => UserData.CustomName ?? "";
    public string Message => UserData.CustomMessage ?? "";
    public string IconAddress => UserData.IconAddress;
}

public sealed class HouseApplicationsView : UICanvasComponentView<HouseApplicationsViewModel>, IHouseRoom
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.GetApplicationsAsync().Forget();
}
