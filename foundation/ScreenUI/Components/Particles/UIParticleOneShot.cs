/*
 * Plays particle systems on each PlayOneShot, through copies, the originals or both, as each
 * OneShotDescription says. A play first settles the earlier copies, then makes new ones, and then
 * starts copies and originals. Copies wait in the description's Instances and destroy themselves
 * when they stop; SettleCopies takes the dead ones off the list, and OnDestroyed destroys the
 * rest.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Plays particles of a screen once for every call. Copies are destroyed when they are done.</summary>
public sealed class UIParticleOneShot : Component
{
    [Authored] private List<OneShotDescription> particleDescriptions = [];
    [Authored] private bool playOnAwake;

    /// <summary>Leaves out descriptions whose particle system was destroyed.</summary>
    private IEnumerable<OneShotDescription> Playable => particleDescriptions.Where(static x => x.ParticleSystem != null);

    [Wired]
    public void PlayOneShot()
    {
        // This comes before the new copies are added, because it turns off looping: older copies
        // can run out, while the newest keeps its template's setting until the next play or stop.
        SettleCopies();
        foreach (var it in Playable.Where(static x => x.Instantiate))
            it.Instances.Add(Copy(it.ParticleSystem!));
        foreach (var it in Playable)
        {
            // Older copies still on the list are started too, and with ResetTime their time also
            // returns to 0.
            foreach (var copy in it.Instances)
                Play(it, copy);
        }
        foreach (var it in Playable.Where(static x => x.UseOriginalForOneShot))
        {
            Settle(it, it.ParticleSystem!);
            Play(it, it.ParticleSystem!);
        }
    }

    [Wired]
    public void PlayOneShotWhenTrue(bool isTrue)
    {
        if (isTrue)
            PlayOneShot();
    }

    [Wired]
    public void StopOneShot()
    {
        // Copies lose their looping in any case; whether particles stop or vanish at once depends
        // on the description's flags.
        SettleCopies();
        foreach (var it in Playable.Where(static x => x.UseOriginalForOneShot))
            Settle(it, it.ParticleSystem!);
    }

    protected override void OnCreated()
    {
        foreach (var it in Playable.Where(static x => x.HideOriginalOnAwake))
        {
            // Hiding must come before playOnAwake is handled, or it would switch off an original
            // that has just started. Play activates the object again.
            it.ParticleSystem!.Stop();
            it.ParticleSystem.SceneObject.SetActive(false);
        }
        if (playOnAwake)
            PlayOneShot();
    }

    protected override void OnDestroyed()
    {
        // Goes through all descriptions, not just Playable, so copies are destroyed even if their
        // template is already gone.
        foreach (var it in particleDescriptions)
        {
            foreach (var copy in it.Instances)
            {
                if (copy != null)
                    copy.SceneObject.Destroy();
            }
            it.Instances.Clear();
        }
    }

    private void SettleCopies()
    {
        foreach (var it in Playable)
        {
            // Finished copies have destroyed themselves and compare equal to null; the loop below
            // must not touch them.
            it.Instances.RemoveAll(static x => x == null);
            foreach (var copy in it.Instances)
            {
                Settle(it, copy);
                foreach (var system in ActiveSystems(copy))
                    system.Loop = false;
            }
        }
    }

    private static void Settle(OneShotDescription it, ParticleSystem system)
    {
        // With both flags set, one Stop call also clears. With clearing alone, present particles
        // vanish but the system isn't stopped.
        if (it.StopExistingParticles)
            system.Stop(it.IncludeParticleChildren, it.ClearExistingParticles);
        else if (it.ClearExistingParticles)
            system.Clear(it.IncludeParticleChildren);
    }

    private static ParticleSystem Copy(ParticleSystem template)
    {
        var copy = ObjectCopier.Copy(template.SceneObject);
        copy.SetActive(false);
        // Not keeping the world position leaves the copy with the template's local placement under
        // the same parent.
        copy.Transform.SetParent(template.Transform.Parent, worldPositionStays: false);
        var system = copy.GetComponent<ParticleSystem>()!;
        // The copy is destroyed once it stops, which is why SettleCopies has to end its looping.
        system.StopAction = ParticleStopAction.Destroy;
        return system;
    }

    private static void Play(OneShotDescription it, ParticleSystem system)
    {
        // Activation comes first, since ActiveSystems below finds only systems that are active in
        // the hierarchy.
        system.SceneObject.SetActive(true);
        system.Play(it.IncludeParticleChildren);
        if (!it.ResetTime)
            return;
        system.Time = 0;
        if (!it.IncludeParticleChildren)
            return;
        foreach (var below in ActiveSystems(system))
            below.Time = 0;
    }

    private static IEnumerable<ParticleSystem> ActiveSystems(ParticleSystem system) =>
        system.GetComponentsInChildren<ParticleSystem>().Where(static x => x.SceneObject.ActiveInHierarchy);
}
