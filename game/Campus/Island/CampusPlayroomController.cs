using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A playroom, used by one character at a time.</summary>
public sealed class CampusPlayroomController : CampusBuildingController
{
    [Authored] private List<CampusPosition> actionPositions = [];
    [Authored] private Transform boyStartPosition = null!;
    [Authored] private CampusBigCoin bigCoin = null!;

    private CampusBoy? assignedActor;

    public bool IsEmpty => assignedActor == null;
    public Vector2 BoyStart => new(boyStartPosition.Position.X, boyStartPosition.Position.Y);

    public override void AddWritten(List<Rect> written)
    {
        base.AddWritten(written);
        bigCoin.AddWritten(written, Controller);
    }

    public void AssignActor(CampusBoy? boy) => assignedActor = boy;

    public CampusPosition GetPosition() => actionPositions[Host.Random.Next(actionPositions.Count)];

    public void AnimateBigCoin()
    {
        bigCoin.Show(Controller.RevenueForPlayroomDisplay(roomName), null);
        Controller.CoinController.AnimateEarnings(bigCoin.Place, null);
    }
}
