/*
 * Waits for the player's choice in a comic and switches the bubbles to match it. OnCreated looks
 * up two components through GetComponentInParent and listens for choices on one of them;
 * OnDestroyed stops listening. Each choice that arrives ends in Accept, even when its marker isn't
 * the one set here.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the speech bubble of the chosen answer and lets the comic go on.</summary>
public sealed class SequenceChoiceReciever : Component
{
    [Authored] private string m_ChoiceId = "001AbanChoice";

    /// <summary>A bubble for each answer.</summary>
    [Authored] private SceneObject[] m_BubbleToShow = [];
    [Inject] private ILogger logger = null!;

    public ControlSequenceDirector? ControlSequenceDirector { get; private set; }
    public ChoiceSequencesView? ChoiceSequenceDirector { get; private set; }

    protected override void OnCreated()
    {
        ControlSequenceDirector = GetComponentInParent<ControlSequenceDirector>();
        if (ControlSequenceDirector is null)
            logger.LogError(nameof(SequenceChoiceReciever), "No ControlSequenceDirector found in self or ancestor");
        ChoiceSequenceDirector = GetComponentInParent<ChoiceSequencesView>();
        if (ChoiceSequenceDirector is null)
            logger.LogError(nameof(SequenceChoiceReciever), "No ChoiceSequenceDirector found in self or ancestor");
        else
            ChoiceSequenceDirector.OnChoiceSequenceSelected.AddListener(OnChoice);
    }

    protected override void OnDestroyed() => ChoiceSequenceDirector.Live()?.OnChoiceSequenceSelected.RemoveListener(OnChoice);

    private void OnChoice(ChoiceSequence choice)
    {
        // Only a matching marker touches the bubbles, so bubbles set for another question stay as
        // they are.
        if (choice.MarkerId == m_ChoiceId)
        {
            // With three bubbles and Index 1, the second is shown and the others are hidden; an
            // Index outside the array hides them all.
            for (var i = 0; i < m_BubbleToShow.Length; i++)
                m_BubbleToShow[i].SetActive(i == choice.Index);
        }
        choice.Accept();
    }
}
