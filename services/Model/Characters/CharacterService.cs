/*
 * Builds the list of distinct character names from the visible cards of the catalogue, and keeps
 * the player's affinity with each name. Affinity and claimed rewards arrive inside game responses:
 * the constructor registers ReceiveAffinityData, which takes over the new data and then calls the
 * registered listeners. Level, progress and reward queries compute their answers from that state
 * through Tables on each call. Until data has come, or for an unknown name, affinity counts as
 * zero.
 */
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Characters as people: one may be on several cards. It knows how fond each is of the player, and what that has earned.</summary>
[GameService]
public sealed class CharacterService : IGameEntryBeforeInitialization, IDisposable
{
    private readonly IModelContainerProviderEnumerable<Monster> monsterContainer;
    private readonly IncidentalService incidentalService;
    private readonly INLInventoryProvider playerInventory;
    private readonly Host host = Host.Current;
    private readonly List<Action> affinityChangeListeners = [];
    private List<string>? characters;
    private Dictionary<string, int>? characterAffinity;
    private Dictionary<string, List<int>>? affinityRewardClaims;

    public CharacterService(
        IModelContainerProviderEnumerable<Monster> monsterContainer, IncidentalService incidentalService, INLInventoryProvider playerInventory)
    {
        (this.monsterContainer, this.incidentalService, this.playerInventory) = (monsterContainer, incidentalService, playerInventory);
        incidentalService.RegisterListener(ReceiveAffinityData);
    }

    /// <summary>
    /// The two parts may come in different responses, so this turns true only once each has arrived
    /// at least once.
    /// </summary>
    public bool Loaded => characterAffinity is not null && affinityRewardClaims is not null;

    /// <summary>It listens from its construction on, which the start brings about.</summary>
    public void OnBeforeInitialize() { }

    /// <summary>
    /// The names are gathered on the first call and kept. Each call hands out a copy, so
    /// ChibiService can shuffle its list in place without disturbing the kept one.
    /// </summary>
    public List<string> AllCharacters() =>
        [.. characters ??=
            [.. monsterContainer.AllModels().Where(static x => x.Visible && x.CharacterName is not null).Select(static x => x.CharacterName!).Distinct()]];

    /// <summary>Returns the names of the characters on the player's cards. Cards without a character's name are left out.</summary>
    public List<string> AllOwnedCharacters() => [.. playerInventory.GetMonsters().Select(static x => x.Monster?.CharacterName).OfType<string>().Distinct()];

    public string RandomCharacter() => PickFrom(AllCharacters());

    public string RandomOwnedCharacter() => AllOwnedCharacters() is { Count: > 0 } owned ? PickFrom(owned) : RandomCharacter();

    public int AffinityForCharacter(string character) => characterAffinity?.GetValueOrDefault(character) ?? 0;

    public int AffinityLevelForCharacter(string character) => Tables.AffinityLevel(AffinityForCharacter(character));

    public long AffinityUntilNextLevelForCharacter(string character) => Tables.AffinityTillLevel(AffinityForCharacter(character));

    /// <summary>
    /// Share of the way from the current level to the next, from 0 to 1. If the level starts at 100
    /// and the next at 300, an affinity of 150 gives 50 / 200 = 0.25. The cast comes before the
    /// division, which keeps the fraction.
    /// </summary>
    public float AffinityProgressForCharacter(string character)
    {
        var level = AffinityLevelForCharacter(character);
        // Leaves before the lookup of level + 1, which the highest level does not have.
        if (level >= Tables.MaxAffinityLevel)
            return 1;
        var start = Tables.AffinityXpAtLevel(level);
        return (float)(AffinityForCharacter(character) - start) / (Tables.AffinityXpAtLevel(level + 1) - start);
    }

    /// <summary>
    /// Without a claims entry for the character, nothing counts as claimed. That also holds before
    /// the claims have arrived, so IsAnyAffinityRewardClaimable asks Loaded first.
    /// </summary>
    public bool IsAffinityRewardClaimable(string character, int affinityLevel) =>
        AffinityLevelForCharacter(character) >= affinityLevel && affinityRewardClaims?.GetValueOrDefault(character)?.Contains(affinityLevel) != true;

    /// <summary>
    /// Level 3 checks the rewards 1, 2 and 3; level 0 gives an empty range and so false.
    /// </summary>
    public bool IsAnyAffinityRewardClaimable(string character) =>
        Loaded && Enumerable.Range(1, AffinityLevelForCharacter(character)).Any(x => IsAffinityRewardClaimable(character, x));

    public void RegisterAffinityChangeListener(Action listener) => affinityChangeListeners.Add(listener);

    public void UnregisterAffinityChangeListener(Action listener) => affinityChangeListeners.Remove(listener);

    public void Dispose() => incidentalService.UnregisterListener(ReceiveAffinityData);

    private void ReceiveAffinityData(GameResponse response)
    {
        var affinity = response.Incidentals.Ownership?.CharacterAffinity;
        var claims = response.Incidentals.CharacterStory?.AffinityRewardClaims;
        if (affinity is null && claims is null)
            return;
        // A part that is missing from the response keeps its former value; a part that is present
        // replaces the whole dictionary and is not merged.
        characterAffinity = affinity ?? characterAffinity;
        affinityRewardClaims = claims ?? affinityRewardClaims;
        // Runs over a copy, because a listener may register or unregister during its call, and
        // changing the list under the loop would throw.
        foreach (var listener in affinityChangeListeners.ToArray())
            listener();
    }

    private string PickFrom(List<string> all) =>
        all.Count > 0 ? all[host.Random.Next(all.Count)] : throw new InvalidOperationException("No character can be seen in the catalogue.");
}
