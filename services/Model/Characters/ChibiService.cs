using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Screens on which small figures of the characters stand about.</summary>
public enum ChibiAssignedScreen
{
    Character,
    TeamManagement,
    Story,
}

/// <param name="Chibi">The card of the character in training; none when the figure is free again.</param>
public sealed record TrainingChibiChangedMessage(string? Ui, string? Chibi)
{
    public string? AnimationName { get; set; }
}

/// <summary>The character that is being trained, if there is one.</summary>
public interface ITrainingSubject
{
    MonsterInstanceDetails? TrainingMi { get; }
}

/// <summary>Decides which characters stand about on the screens, and what they say.</summary>
public sealed class ChibiService(
    CharacterService characterService, INLInventoryProvider playerInventory, PlayerProfile player, AccountVariables variables,
    IModelMultiContainerProvider cacheProvider, IMessenger messenger, IAudioManager audioManager, ITrainingSubject? training = null)
{
    private const long CastLifetime = 600;
    private const int StrongestConsidered = 5;
    private const int CastByPower = 3;

    private static readonly float[][] weightsByPower = [[0.35f, 0.3f, 0.2f, 0.1f, 0.05f], [0.4f, 0.3f, 0.2f, 0.1f], [0.45f, 0.35f, 0.2f]];

    private readonly Host host = Host.Current;
    private readonly Dictionary<ChibiAssignedScreen, string?[]> assignedCharacters = [];
    private long assignedTime;
    private (string? Ui, string? Chibi) trainingChibi;

    public bool ShouldAssignChibis => CommonUtils.UnixTimeSeconds() - assignedTime is < 0 or > CastLifetime;

    public (bool IsAssigned, string? Ui) IsTrainingChibiAssigned => (!string.IsNullOrEmpty(trainingChibi.Chibi), trainingChibi.Ui);

    /// <summary>One entry for each place on the screen; some stay empty. It is the same cast for ten minutes.</summary>
    public string?[] GetChibisForScreen(ChibiAssignedScreen screen)
    {
        if (ShouldAssignChibis)
            AssignChibis();
        return assignedCharacters.GetValueOrDefault(screen) ?? [];
    }

    public static int ChibiSlotsForScreen(ChibiAssignedScreen screen) => screen switch
    {
        ChibiAssignedScreen.Character => 8,
        ChibiAssignedScreen.TeamManagement => 3,
        ChibiAssignedScreen.Story => 6,
        _ => 0,
    };

    public static (int Least, int Most) ChibiCountForScreen(ChibiAssignedScreen screen) => screen switch
    {
        ChibiAssignedScreen.Character => (3, 6),
        ChibiAssignedScreen.TeamManagement => (3, 3),
        ChibiAssignedScreen.Story => (3, 5),
        _ => (1, 1),
    };

    public string GetRandomChibi() => characterService.RandomCharacter();

    /// <summary>Fewer when there are not so many characters.</summary>
    public List<string> GetRandomChibis(int count) => [.. ShuffledCharacters().Take(count)];

    /// <summary>Up to three of the player's strongest characters, the strongest of them most often.</summary>
    public List<string> GetChibiAssignmentByPower()
    {
        List<string> names = [.. playerInventory.GetMonsters().OrderByDescending(PowerOf).Select(static x => x.Monster?.CharacterName).OfType<string>()
            .Distinct().Take(StrongestConsidered)];
        if (names.Count <= CastByPower)
            return names;
        if (names.Count < StrongestConsidered)
        {
            names.Shuffle();
            return names[..CastByPower];
        }

        var cast = new List<string>();
        foreach (var weights in weightsByPower)
        {
            var draw = host.Random.NextSingle();
            var index = 0;
            while (index < weights.Length - 1 && (draw -= weights[index]) >= 0)
                index++;
            cast.Add(names[index]);
            names.RemoveAt(index);
        }
        return cast;
    }

    /// <summary>The card of the character in training, whose figure now belongs to this screen.</summary>
    public string? GetTrainingChibi(string ui)
    {
        var chibi = training?.TrainingMi?.ModelType;
        if (trainingChibi != (ui, chibi))
        {
            trainingChibi = (ui, chibi);
            messenger.Send(new TrainingChibiChangedMessage(ui, chibi));
        }
        return chibi;
    }

    public void ClearTrainingChibi(string ui)
    {
        if (trainingChibi.Ui != ui)
            return;
        trainingChibi = default;
        messenger.Send(new TrainingChibiChangedMessage(ui, null));
    }

    /// <summary>The address of a recording; none when the occasion has none.</summary>
    public string? GetRandomVoiceForTiming(string character, ChibiVoiceTiming timing) => timing.VoiceCount() switch
    {
        0 => null,
        1 => $"{timing}_{character}",
        var count => $"{timing}{host.Random.Next(count) + 1}_{character}",
    };

    /// <summary>Nothing plays before the tutorial's end when a team is set, nor without a recording.</summary>
    public async Task<AudioUnit?> PlayRandomVoiceForTimingAsync(
        string character, ChibiVoiceTiming timing, IAssetScope assetScope, bool stopExistingVoices, IAudioScope? audioScope = null)
    {
        if (timing == ChibiVoiceTiming.TeamSet && !variables.IsInitialTutorialDone)
            return null;
        return GetRandomVoiceForTiming(character, timing) is { } address
            ? PlayRandomVoiceClip(await assetScope.LoadAssetAssetAsync<AudioClip>(address), stopExistingVoices, audioScope)
            : null;
    }

    public AudioUnit? PlayRandomVoiceClip(AudioClip? clip, bool stopExistingVoices, IAudioScope? audioScope = null) => clip is null
        ? null
        : audioManager.PlayAudioUnit(clip, AudioChannelType.Voice, new() { stopExistingAudio = stopExistingVoices }, audioScope ?? audioManager.GetTopScope());

    /// <summary>The key of something to say on the campus. About the common occasions, characters keep silent half of the time.</summary>
    public string? GetTextKeyForTiming(string character, ChibiVoiceTiming timing)
    {
        var (first, last) = timing.TextKeyIndexForTiming();
        return first == 0 || host.Random.NextSingle() > timing.VoiceChance() ? null : $"{character}OutingLine{host.Random.Next(first, last + 1)}";
    }

    public static string GetBattleChibi(string character) => $"{character}/{character}_Battle";

    /// <summary>Chooses characters for all screens, so that none is on two screens at once.</summary>
    private void AssignChibis()
    {
        var characters = new Queue<string>(ShuffledCharacters());
        foreach (var screen in Enum.GetValues<ChibiAssignedScreen>())
        {
            var cast = new string?[ChibiSlotsForScreen(screen)];
            var (least, most) = ChibiCountForScreen(screen);
            var count = host.Random.Next(least, most + 1);
            for (var i = 0; i < count && characters.TryDequeue(out var character); i++)
                cast[i] = character;
            if (count < cast.Length)
                cast.Shuffle();
            assignedCharacters[screen] = cast;
        }
        assignedTime = CommonUtils.UnixTimeSeconds();
    }

    private List<string> ShuffledCharacters()
    {
        var characters = characterService.AllCharacters();
        characters.Shuffle();
        return characters;
    }

    private long PowerOf(MonsterInstance character)
    {
        character.CacheAllSingletonsIfNeeded(cacheProvider);
        return character.Power(player.Rank, cacheProvider.BattleStatsProvider, null, 0, 0);
    }
}
