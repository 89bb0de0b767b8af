using System.Numerics;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Chooses the character who fishes.</summary>
public static class Angler
{
    public static IEnumerable<MonsterInstance> Candidates(INLInventoryProvider inventory) =>
        inventory.GetMonsters().Where(static x => !string.IsNullOrEmpty(x.Monster?.CharacterName));

    /// <summary>The character chosen last, else the player's favourite, else any.</summary>
    public static MonsterInstance? Find(AccountVariables variables, HomeChoice homeChoice, INLInventoryProvider inventory)
    {
        var wanted = variables.Get(ClientVariable.FishCharacter, "") is { Length: > 0 } stored ? stored : homeChoice.FavoriteMobNameShort;
        var owned = Candidates(inventory).ToArray();
        return Array.Find(owned, x => x.ModelType == wanted) ?? Array.Find(owned, x => x.Monster!.CharacterName == wanted) ?? owned.FirstOrDefault();
    }
}

/// <remarks>User objects: the fish in the tank, the visiting cats.</remarks>
public sealed class HouseFishingView : UICanvasComponentView<HouseFishingViewModel>, IHouseRoom
{
    private const string Rest = "fishing_sw";

    /// <summary>The fish bites 4.2 seconds into this animation.</summary>
    private const string Reel = "endfishing_sw";
    private const float CastSeconds = 0.8f;
    private const int Rings = 4;
    private const float RingSeconds = (4.2f - CastSeconds) / Rings;
    private const float SplashDelay = 0.5f;
    private const float LeapSeconds = 0.7f;

    /// <summary>How much is seen of the ripple when the fish is out of the water.</summary>
    private const float RippleLeft = 0.4f;

    [Authored] private SkeletonAnimation angler = null!;

    /// <summary>The rod, which bends towards the water.</summary>
    [Authored] private RectTransform rod = null!;
    [Authored] private RectTransform fish = null!;

    /// <summary>The cork at the end of the line.</summary>
    [Authored] private RectTransform cork = null!;
    [Authored] private CanvasGroup fishGroup = null!;
    [Authored] private CanvasGroup ripple = null!;
    [Authored] private AudioClip fishSound = null!;
    [Inject] private IAudioManager audio = null!;
    private Vector2 fishPlace;
    private Vector2 corkPlace;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        (fishPlace, corkPlace) = (fish.AnchoredPosition, cork.AnchoredPosition);
        fishGroup.Alpha = 0;
        ViewModel.Initialize(GetUserObjectOrDefault<List<GuildFishClient>>(userObjects, 0), GetUserObjectOrDefault<List<GuildCatClient>>(userObjects, 1));
    }

    public override bool PreventGlobalBackInput() => !ViewModel.CanLeave;

    [Wired]
    public async Task DoFishing() => await ViewModel.DoFishingAsync(PullOutAsync);

    [Wired]
    public void DoCharacterSelect() => ViewModel.ShowCharacterSelect();

    [Wired]
    public async Task DoShowFishProfile() => await ViewModel.ShowFishProfileAsync();

    /// <summary>Hides the result and keeps the screen open.</summary>
    [Wired]
    public void DoReceive()
    {
        (fishGroup.Alpha, ripple.Alpha, cork.AnchoredPosition) = (0, 0, corkPlace);
        ViewModel.CaughtFish = null;
    }

    [Wired]
    public void OnCountdownFinished() => ViewModel.Wake();

    /// <summary>Plays the catch. Any press skips the rest of it.</summary>
    private async Task PullOutAsync()
    {
        var straight = rod.LocalRotation;
        angler.Play(Reel);
        angler.Queue(Rest, loops: true);
        _ = Tween.MoveAnchored(cork, ripple.SceneObject.Rect.AnchoredPosition, CastSeconds).Ease("InOutSine");
        var hasBitten = await WatchAsync(Tween.Rotate(rod, -14, CastSeconds).Ease("InOutSine")) && await WaitForBiteAsync();
        audio.PlayAudioClip(fishSound, AudioChannelType.SFX, new() { delay = hasBitten ? SplashDelay : 0 });
        if (hasBitten && await WatchAsync(Tween.Rotate(rod, 14, CastSeconds).Ease("OutBack")))
        {
            fish.AnchoredPosition = fishPlace with { Y = fishPlace.Y - 320 };
            _ = Tween.Alpha(fishGroup, 1, LeapSeconds / 2);
            _ = Tween.MoveAnchored(cork, fishPlace, LeapSeconds).Ease("OutBack");
            _ = Tween.Alpha(ripple, RippleLeft, LeapSeconds);
            if (await WatchAsync(Tween.MoveAnchored(fish, fishPlace, LeapSeconds).Ease("OutBack")))
                return;
        }
        foreach (var moving in new[] { rod, cork, fish, ripple.SceneObject.Rect })
            Tween.CancelAll(moving.SceneObject);
        angler.Play(Rest, loops: true);
        (rod.LocalRotation, cork.AnchoredPosition, fish.AnchoredPosition) = (straight, fishPlace, fishPlace);
        (fishGroup.Alpha, ripple.Alpha, ripple.Transform.LocalScale) = (1, RippleLeft, Vector3.One);
    }

    /// <summary>Rings spread around the cork; the last and strongest one is the fish.</summary>
    /// <returns>False when the player has skipped it.</returns>
    private async Task<bool> WaitForBiteAsync()
    {
        for (var i = 1; i <= Rings; i++)
        {
            ripple.Transform.LocalScale = new(0.3f);
            ripple.Alpha = i == Rings ? 1 : 0.6f;
            _ = Tween.Rotate(rod, i == Rings ? -5 : -1, RingSeconds / 4).PingPong(1);
            _ = Tween.Scale(ripple.Transform, Vector3.One, RingSeconds).Ease("OutSine");
            if (!await WatchAsync(Tween.Alpha(ripple, i == Rings ? 0.6f : 0, RingSeconds).Ease("InSine")))
                return false;
        }
        return true;
    }

    /// <summary>Tweens also end when their object is destroyed, so this never hangs on a closed screen.</summary>
    /// <returns>False when the player has pressed something meanwhile.</returns>
    private async Task<bool> WatchAsync(Tween step)
    {
        var events = Host.Part<EventSystem>();
        await Wait.Until(() => events.HasRefused || !step.IsRunning);
        return !events.HasRefused;
    }
}
