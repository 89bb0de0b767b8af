using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Stands about on the campus and answers a tap: by a sound, perhaps with drops, or by leading somewhere.</summary>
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
