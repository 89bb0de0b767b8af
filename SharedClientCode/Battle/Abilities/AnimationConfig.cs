namespace Brindle.Battle;

/// <summary>The camera's work during an ability, in seconds at normal speed.</summary>
public sealed class AnimationConfig : Model
{
    public string? BattleAnimation { get; set; }
    public float EndOfTurnDelay { get; set; }
    public AnimationConfigCameraTarget CameraTarget { get; set; }
    public float DelayBeforePan { get; set; }
    public float ToTargetPanDuration { get; set; }
    public float FromTargetPanDuration { get; set; }
    public float AtTargetDelayTime { get; set; }

    /// <summary>1 is no zoom.</summary>
    public float AmountToZoom { get; set; } = 1;

    public float DelayBeforeZoom { get; set; }
    public float ZoomInDuration { get; set; }
    public float TimeZoomedIn { get; set; }
    public float ZoomOutDuration { get; set; }
}
