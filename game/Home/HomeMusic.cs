using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Home's music. It begins once the greetings are over; until then the title's music goes on.</summary>
public sealed class HomeMusic : Component
{
    private const float Quiet = 1;

    [Authored] private AudioManagerScopeHandler music = null!;
    [Inject] private IPopupFactory popups = null!;
    private float waited;

    protected override void OnUpdate()
    {
        waited = popups.GetCurrentPopup() is NewsLoginView or RewardsLootView ? 0 : waited + Host.Time.Delta;
        if (waited < Quiet)
            return;
        music.CreateOrGetScope();
        Enabled = false;
    }
}
