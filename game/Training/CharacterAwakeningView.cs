/*
 * Forwards presses to the view model, and commits pending awakenings when the view exits.
 */
using Nightlore.Engine;

namespace Nightlore;

public sealed class CharacterAwakeningView : CharacterTrainingView<CharacterAwakeningViewModel>
{
    [Wired]
    public void Awakening() => ViewModel.DoAwakening();

    protected override void OnViewExit() => ViewModel.Commit(onExit: true);
}
