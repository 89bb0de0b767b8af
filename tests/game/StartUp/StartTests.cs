using System.Reflection;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class StartTests : IDisposable
{
    private readonly NetworkRig rig = new();
    private readonly List<string> told = [];

    public void Dispose() => rig.Dispose();

    public class Silence : DispatchProxy
    {
        protected override object? Invoke(MethodInfo? method, object?[]? args) => null;
    }

    private sealed class Service(List<string> told, string? breaksAt = null, Exception? reason = null) : IGameEntryBeforeInitialization,
        IGameEntryPointInitializerAsync, IGameEntryStartAsync
    {
        public void OnBeforeInitialize() => Do("prepared");

        public async Task InitializeOnEntryAsync(CancellationToken cancel)
        {
            await Wait.NextFrame(cancel);
            Do("initialized");
        }

        public async Task OnGameStartAsync()
        {
            await Wait.NextFrame();
            Do("started");
        }

        private void Do(string step)
        {
            if (step == breaksAt)
                throw reason ?? new InvalidOperationException($"can't be {step}");
            told.Add(step);
        }
    }

    private sealed class World(List<string> told, TutorialStatus status, string? breaksAt) : IStartAccount, IStartPlatform, IStartStories, IHomeNavigation
    {
        public string? Uid => "me";

        public string GetClientVariable(ClientVariable variable, string otherwise) => status.ToString();

        public Task InitPushServiceAsync() => breaksAt == "platform" ? throw new InvalidOperationException("no platform here") : Task.CompletedTask;

        public bool ShowPrologue(Action whenReady)
        {
            told.Add("prologue");
            whenReady();
            return true;
        }

        public Task<bool> PlayTutorialAsync(string chapter)
        {
            told.Add(chapter);
            return Task.FromResult(true);
        }

        public Task GoHomeAsync(bool waitInit)
        {
            if (breaksAt == "home")
                throw new InvalidOperationException("can't be home");
            told.Add("home");
            return Task.CompletedTask;
        }
    }

    private void Start(TutorialStatus status, string? breaksAt = null, Exception? reason = null)
    {
        var (service, world) = (new Service(told, breaksAt, reason), new World(told, status, breaksAt));
        var splash = new SceneObject("Splash").AddComponent<SplashScreenController>();
        using var routines = new RoutineFactory(splash.SceneObject);
        rig.Messenger.Register<StartTests, GameInitializationDoneMessage>(this, static (test, _) => test.told.Add("loaded"));
        var start = new GameEntryPoint(
            rig.Factory, world, rig.Messenger, DispatchProxy.Create<IAudioManager, Silence>(), [service], [service], [service],
            world, world, world, routines, splash, rig.Input, rig.Network, rig.Logger);
        rig.Await(start.StartAsync());
        start.Dispose();
    }

    [Theory]
    [InlineData(TutorialStatus.NameSet, "prologue loaded", "LoadingScreenView")]
    [InlineData(TutorialStatus.PrologueDone, "loaded SummonTutorial", "LoadingScreenView")]
    [InlineData(TutorialStatus.EndDone, "loaded home", "LoadingScreenView LoginPopups")]
    public void The_start_leads_to_where_the_player_left_off(TutorialStatus status, string way, string screens)
    {
        rig.Login();
        Start(status);
        Assert.Equal($"prepared initialized started {way}", string.Join(' ', told));
        Assert.Equal(screens, string.Join(' ', rig.Popups.Shown));
        Assert.Equal(0, rig.Input.SleepTimeoutCounter);
    }

    [Theory]
    [InlineData("prepared")]
    [InlineData("initialized")]
    [InlineData("started")]
    [InlineData("home")]
    public void Whatever_breaks_on_the_way_is_told_to_the_player(string step)
    {
        rig.Login();
        Start(TutorialStatus.EndDone, breaksAt: step);
        Assert.Equal("InitializationErrorTitle", rig.Popups.Shown[^1]);
        Assert.Contains(rig.Log, x => x.Contains($"can't be {step}"));
        Assert.Equal(1, rig.Host.Part<Preferences>().GetInt(JsonInvalidationService.FetchAnewPreferenceKey));
        Assert.DoesNotContain("home", told);
    }

    [Theory]
    [InlineData("initialized")]
    [InlineData("started")]
    public void A_full_disk_is_called_by_its_name(string step)
    {
        rig.Login();
        Start(TutorialStatus.EndDone, step, new IOException("No space left on device", OperatingSystem.IsWindows() ? unchecked((int)0x80070070) : 28));
        Assert.Equal(APIExceptionConstants.DISK_FULL, rig.Popups.Shown[^1]);
    }

    [Fact]
    public void A_clock_that_is_years_behind_is_told_when_popups_can_be_shown()
    {
        rig.Login();
        rig.Clock.Set(new(2009, 1, 1));
        Start(TutorialStatus.EndDone);
        Assert.Equal(["prepared"], told);
        Assert.Equal(APIExceptionConstants.CLOCK_BEHIND, rig.Popups.Shown[^1]);
    }

    [Theory]
    [InlineData("platform", false)]
    [InlineData(null, true)]
    public void Crashes_are_reported_where_the_platform_has_started_and_the_game_starts_anyway(string? breaksAt, bool isReported)
    {
        rig.Login();
        Start(TutorialStatus.EndDone, breaksAt);
        Assert.Equal("home", told[^1]);
        Assert.Equal(isReported, ((BConsole)rig.Logger).CrashReportingAvailable);
    }

    [Fact]
    public void Without_a_session_nothing_starts()
    {
        Start(TutorialStatus.EndDone);
        Assert.Equal(["prepared", "initialized"], told);
    }

    [Theory]
    [InlineData("3999", "SummonTutorial")]
    [InlineData("4000", "EquipPostCardTutorial")]
    [InlineData("BuildDone", "ReportTutorial")]
    [InlineData("9004", "Upgrade2Tutorial")]
    [InlineData("Upgrade2Done", "Upgrade3Tutorial")]
    [InlineData("12000", "PlaceAnotherTutorial")]
    [InlineData("TowerSkipDone", "TowerBonusTutorial")]
    [InlineData("89999", "EndTutorial")]
    [InlineData("90000", "")]
    [InlineData("nonsense", "SummonTutorial")]
    public void Each_status_has_its_next_chapter(string status, string chapter) => Assert.Equal(chapter, TutorialChapters.Next(TutorialChapters.Read(status)));
}
