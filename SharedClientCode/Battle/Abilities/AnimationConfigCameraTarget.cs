/*
 * Tells the camera of an AnimationConfig whom to turn to, if anyone.
 */
namespace Brindle.Battle;

public enum AnimationConfigCameraTarget
{
    None,
    User,
    Target,
}
