namespace Nightlore.Engine;

/// <summary>Code that belongs to a state of a controller. One instance serves every animator that uses the controller.</summary>
public abstract class StateBehaviour
{
    public virtual void OnStateEnter(Animator animator, AnimatorStateInfo info, int layer) { }

    public virtual void OnStateUpdate(Animator animator, AnimatorStateInfo info, int layer) { }

    /// <summary>Called when the animator starts and this state is the first of its layer.</summary>
    public virtual void OnStateMachineEnter(Animator animator, int layer) { }
}
