using Nightlore.Engine;

namespace Nightlore;

/// <summary>The stage as its actors use it: the places where they stand, and the camera that sees them.</summary>
public interface IDialogueStage
{
    Transform Transform { get; }
    Camera? OutputCamera { get; }

    /// <summary>How much more there is to be seen on each side than on an upright screen.</summary>
    float Beside { get; }
    RectTransform? StageFloorLeft { get; }
    RectTransform? StageFloorCenter { get; }
    RectTransform? StageFloorRight { get; }

    /// <summary>What a close-up puts the face of an actor on.</summary>
    RectTransform? StageForCloseUp { get; }
}
