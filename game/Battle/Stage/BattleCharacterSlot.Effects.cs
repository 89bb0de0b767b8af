/*
 * Puts effects on a battle slot in two ways: single ones that play once called for, and passive
 * ones that loop as long as a buff shows them. Passive ones are renewed in rounds:
 * StartPassiveEffects marks all as stale, KeepPassiveEffect unmarks or adds one by name, and
 * EndStalePassiveEffects destroys the rest. Templates load asynchronously, so each load checks on
 * arrival that its slot and placing are still the same.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Light and sparks on the fighter.</summary>
public sealed partial class BattleCharacterSlot
{
    private readonly List<SceneObject> effects = [];
    /// <summary>
    /// By effect name. The list itself also tells a load whether its effect is still the one it was
    /// started for.
    /// </summary>
    private readonly Dictionary<string, List<SceneObject>> passiveEffects = [];
    private readonly List<string> stalePassiveEffects = [];

    /// <param name="flip">Seen from the other side.</param>
    /// <param name="depthOffset">Below 0 the effect is behind the fighter.</param>
    public async Task ShowEffectAsync(string address, float battleSpeed, bool flip, int depthOffset, IAssetScope assetScope, IAudioManager audio, Vector3? user)
    {
        // Noted before the load. If the placing has changed when the template arrives, the effect
        // was meant for an earlier state and is dropped.
        var order = placing;
        var template = await assetScope.LoadAssetAssetAsync<SceneObject>(address);
        if (template is null || this == null || order != placing)
            return;
        var effect = assetScope.InstantiatorBuild(template).SetParent(Transform).Instantiate()!;
        // Effects may be destroyed elsewhere; their dead entries are cleared out here so that the
        // list doesn't grow through a long battle.
        effects.RemoveAll(static x => x == null);
        effects.Add(effect);
        PutInOrder(effect, depthOffset);
        FightEffects.Play(effect, battleSpeed, flip, audio, user);
    }

    /// <summary>What the fighter's buffs show on and on.</summary>
    public void ShowHidePassiveEffects(bool show)
    {
        foreach (var objects in passiveEffects.Values)
        {
            foreach (var item in objects)
            {
                if (item != null)
                    item.SetActive(show);
            }
        }
    }

    private void StartPassiveEffects()
    {
        stalePassiveEffects.Clear();
        stalePassiveEffects.AddRange(passiveEffects.Keys);
    }

    private void KeepPassiveEffect(string name, IAssetScope assetScope)
    {
        // With A and B running, a round that keeps A and C lets A go on, adds C and ends B. The
        // second check catches two buffs with the same effect: the first has already unmarked it.
        if (stalePassiveEffects.Remove(name) || passiveEffects.ContainsKey(name))
            return;
        // Entered before anything is loaded, and even for an unknown name, so that the error below
        // isn't logged anew each round while the buff lasts.
        var objects = passiveEffects[name] = [];
        if (abilityEffects.Get(name) is not { } effect)
        {
            Log.Error($"No effect is called '{name}', which a buff of {Bmi?.Mi?.ModelType} shows.");
            return;
        }
        // Without templates the comparison with null is false and the loop doesn't run. A template
        // without an offset of its own gets 0.
        for (var i = 0; i < effect.Templates?.Count; i++)
            AddPassiveEffectAsync(name, objects, effect.Templates[i], effect.SortOrderOffsets?.ElementAtOrDefault(i) ?? 0, assetScope).Forget();
    }

    private async Task AddPassiveEffectAsync(string name, List<SceneObject> objects, string address, int depthOffset, IAssetScope assetScope)
    {
        var order = placing;
        var template = await assetScope.LoadAssetAssetAsync<SceneObject>(address);
        // An effect may end and start again under the same name during the load. The entry then
        // holds a new list, and the old load must not add a second copy.
        if (template is null || this == null || order != placing || passiveEffects.GetValueOrDefault(name) != objects)
            return;
        var item = assetScope.InstantiatorBuild(template).SetParent(Transform).Instantiate()!;
        foreach (var system in item.GetComponentsInChildren<ParticleSystem>())
            system.Loop = true;
        PutInOrder(item, depthOffset);
        objects.Add(item);
    }

    private void EndStalePassiveEffects()
    {
        foreach (var name in stalePassiveEffects)
        {
            // Every stale name still has its entry, provided the three steps of a round run in
            // order.
            Destroy(passiveEffects[name]);
            passiveEffects.Remove(name);
        }
    }

    private void DestroyEffects()
    {
        Destroy(effects);
        foreach (var objects in passiveEffects.Values)
            Destroy(objects);
        // Loads still under way then find no list of theirs and add nothing.
        passiveEffects.Clear();
    }

    /// <summary>On a canvas the order of the objects is the depth.</summary>
    private void PutInOrder(SceneObject effect, int depthOffset)
    {
        // Taking the skeleton's index moves the effect before it, so it is drawn behind. Otherwise
        // the effect stays where it was added, after the skeleton.
        if (depthOffset < 0)
            effect.Transform.SiblingIndex = skeletonParent.SiblingIndex;
    }

    private static void Destroy(List<SceneObject> objects)
    {
        foreach (var item in objects)
        {
            if (item != null)
                item.Destroy();
        }
        objects.Clear();
    }
}
