using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A thing on the campus that answers a tap with a sound, with drops, or by opening a screen.</summary>
public sealed class CampusThing : Component, IPointerClick
{
    [Authored] private AudioClip clip = null!;
    [Authored(Optional = true)] private ParticleSystem? drops;

    public void OnPointerClick(PointerEvent e)
    {
        if (SceneObject.GetComponentInParent<CampusController>() is not { IsCampusActivePopup: true, BlockControllerInput: false } campus)
            return;
        campus.PlayAudioClip(clip);
        drops?.Play();
        GetComponent<SendNavigateMessage>()?.Send();
    }
}
