using System.Collections;
using System.Numerics;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Shell;

public sealed class HudTests
{
    private static NotificationOverlayCanvas ToastsOf(ShellScene shell) => (NotificationOverlayCanvas)shell.Game.Hud.Hud!;

    private static Func<IEnumerator> Toast(List<string> told, string text, double seconds = 0.5)
    {
        IEnumerator Show()
        {
            told.Add(text);
            yield return Pause.Seconds(seconds);
        }
        return Show;
    }

    [Fact]
    public void The_header_shows_the_player_and_hides_where_a_screen_has_no_wish_for_it()
    {
        using var shell = new ShellScene();
        Assert.Equal(("Rowan Ashby", "Rank 27"), (shell.Scene.Text("Name"), shell.Scene.Text("Rank")));
        Assert.Equal("3,420", shell.Scene.Text("Stones"));

        // Changes that a popup makes to the stones are visible behind it.
        shell.Get<ShellPagePurse>().Amount = 3500;
        shell.Await(shell.Popups.ShowPopupOnTopAsync<ShellPageBag>());
        Assert.Equal("3,500", shell.Scene.Text("Stones"));

        var player = shell.Get<ShellPagePlayer>();
        (player.CustomName, player.Icon) = ("<size=99>Loud", "");
        shell.Await(shell.Navigation.NavigateAsync("Campus"));
        shell.Scene.Run(0.5);
        shell.Host.Part<GameMessenger>().Messenger.Send(new PlayerChangedMessage(Server: true));
        Assert.Equal("<size=99>Loud", shell.Scene.Text("Name"));
        Assert.False(shell.Scene.Find<Label>("Name").IsMarkup);

        shell.Host.Part<GameMessenger>().Messenger.Send(new HeaderVisibilityMessage(false));
        shell.Scene.Run(0.5);
        Assert.Equal(0, shell.Scene.Find<CanvasGroup>("PlayerHeader").Alpha);
        Assert.Empty(shell.Complaints);
    }

    [Fact]
    public void The_window_stays_dim_between_two_boxes()
    {
        using var shell = new ShellScene();
        var darkness = shell.Host.Part<Theme>().ColorOf("scrim").A;
        var (scrim, lightest) = (ToastsOf(shell).GetComponentInChildren<DimBetweenBoxes>()!.Transform.GetChild(0).SceneObject.GetComponent<CanvasGroup>()!, 0f);
        Open();
        shell.Scene.Run(0.5);
        var dim = Light();
        Assert.Equal(1 - darkness, dim, 0.01f);

        lightest = dim;
        Watch(shell.Popups.ClosePopupOnTopAsync());
        Open();
        Assert.Equal(dim, lightest, 0.02f);

        shell.Await(shell.Popups.ClosePopupOnTopAsync());
        shell.Scene.Run(0.5);
        Assert.Equal(1, Light());

        void Open() => Watch(shell.Popups.ShowPopupOnTopAsync<GenericConfirmationPopupView>("Title", "Message"));

        void Watch(Task task)
        {
            while (!task.IsCompleted)
            {
                shell.Host.Step();
                lightest = Math.Max(lightest, Light());
            }
        }

        float Light() => shell.Host.Part<BoxScrims>().Shown.Aggregate(1 - darkness * scrim.Alpha, (light, box) => light * (1 - darkness * box.Alpha));
    }

    [Fact]
    public void Toasts_come_one_by_one_and_one_that_fails_stops_no_other()
    {
        using var shell = new ShellScene();
        var (toasts, told) = (ToastsOf(shell), new List<string>());
        toasts.RunQueue(NotificationOverlayType.ChatMessage, Toast(told, "first"));
        toasts.RunQueue(NotificationOverlayType.ChatMessage, () => throw new InvalidOperationException("torn"));
        toasts.RunQueue(NotificationOverlayType.ChatMessage, Toast(told, "third"));
        Assert.True(toasts.AlreadyQueued);
        shell.Scene.Run(0.3);
        Assert.Equal(["first"], told);
        shell.Scene.Run(1);
        toasts.RunQueue(NotificationOverlayType.ChatMessage, Toast(told, "fourth"));
        Assert.Equal(["first", "third", "fourth"], told);
    }

    [Fact]
    public void Blocked_toasts_wait_or_fall_away_also_when_the_block_is_older_than_the_header()
    {
        using var shell = new ShellScene(atHome: false);
        var messenger = shell.Host.Part<GameMessenger>().Messenger;
        var both = NotificationOverlayType.ServerNotification | NotificationOverlayType.ChatMessage;
        messenger.Send(NotificationBlockMessage.Unblock(both));
        messenger.Send(NotificationBlockMessage.Block(both));
        messenger.Send(NotificationBlockMessage.Block(NotificationOverlayType.ServerNotification));
        shell.Scene.Run(1);

        var (toasts, told) = (ToastsOf(shell), new List<string>());
        toasts.RunQueue(NotificationOverlayType.ServerNotification, Toast(told, "notice"));
        toasts.RunQueue(NotificationOverlayType.ChatMessage, Toast(told, "chat"));
        messenger.Send(NotificationBlockMessage.Unblock(both));
        shell.Scene.Run(1);
        Assert.Empty(told);

        messenger.Send(NotificationBlockMessage.Unblock(NotificationOverlayType.ServerNotification));
        shell.Scene.Run(0.4);
        Assert.Empty(told);
        shell.Scene.Run(0.3);
        Assert.Equal(["notice"], told);
    }

    [Fact]
    public void A_toast_reveals_its_text_and_can_be_pushed_away()
    {
        using var shell = new ShellScene();
        var home = shell.Scene.Object("Toasts");
        var toast = shell.Popups.InjectableInstantiator.Builder(shell.Host.Part<TemplateLibrary>().Get("Shell/Toast"))
            .SetParent(home.Transform).InstantiateAs<NotificationOverlayElement>()!;
        shell.Get<ShellPagePlayer>().IsInitialTutorialDone = false;
        toast.Show(true);
        var group = toast.GetComponent<CanvasGroup>()!;
        Assert.Equal(0, group.Alpha);

        shell.Get<ShellPagePlayer>().IsInitialTutorialDone = true;
        toast.Item = new WarningNotificationMessage("Somebody left a kettle on.");
        toast.Show(true);
        shell.Scene.Run(0.1);
        Assert.InRange(shell.Scene.Find<Label>("Toast/Text").MaxVisibleCharacters, 3, 10);
        Assert.False(group.BlocksRaycasts);
        shell.Scene.Run(0.8);
        Assert.True(shell.Scene.Find<Label>("Toast/Text").MaxVisibleCharacters > 1000);
        shell.SavePicture("toast");
        Assert.Equal((1f, true), (group.Alpha, group.BlocksRaycasts));

        // A film that begins below the toast only holds back later ones.
        ToastsOf(shell).RunQueue(NotificationOverlayType.ChatMessage, Toast([], "It lies there"));
        shell.Host.Part<GameMessenger>().Messenger.Send(NotificationBlockMessage.Block(NotificationOverlayType.ChatMessage));
        Assert.Equal((1f, true), (group.Alpha, group.BlocksRaycasts));
        shell.Scene.Drag("Toast", new Vector2(0, 20));
        Assert.Equal(1, group.Alpha);
        shell.Scene.Drag("Toast", new Vector2(0, 90));
        Assert.Equal((0f, false), (group.Alpha, group.BlocksRaycasts));
    }

    [Fact]
    public void A_slow_network_covers_the_screen_until_it_answers()
    {
        using var shell = new ShellScene();
        var input = shell.Get<IInputService>();
        input.SetBlock("Request", network: true);
        shell.Scene.Run(2.9);
        Assert.False(shell.Scene.Has("Covers/Network"));
        shell.Scene.Run(0.8);
        var cover = shell.Scene.Find<CanvasGroup>("Covers/Network");
        shell.SavePicture("network");
        Assert.Equal((1f, true), (cover.Alpha, cover.BlocksRaycasts));
        input.RemoveBlock("Request");
        shell.Scene.Run(0.6);
        Assert.False(shell.Scene.Has("Covers/Network"));

        shell.Host.Part<GameMessenger>().Messenger.Send(new FullScreenTransitionMessage { Duration = 0.2f });
        shell.Scene.Run(0.1);
        Assert.True(shell.Scene.Find<FullScreenTransitionReceiver>("Covers").Showing);
        shell.Scene.Run(1);
        Assert.Equal(0, shell.Scene.Find<CanvasGroup>("Covers/Transition").Alpha);
        Assert.Empty(shell.Complaints);
    }

    [Fact]
    public void A_lock_opens_with_the_players_rank_and_explains_itself_until_then()
    {
        using var shell = new ShellScene();
        var clicks = 0;
        var template = shell.Host.Part<TemplateLibrary>().Parse("""
            <object name="Door" anchor="center" size="300 200"><LockedByPlayerRank rank="28" DisableInteraction="false" Button="@button"/>
              <object id="button" name="Knob" fill="parent"><Image/> <Button/></object>
            </object>
            """);
        var door = shell.Popups.InjectableInstantiator.Builder(template).SetParent(shell.Popups.GetCurrentPopup()!.RootCanvasGroup!.Transform)
            .OnBeforeAwake(x => x.GetComponentInChildren<Button>()!.OnClick.AddListener(() => clicks++)).Instantiate()!;
        Assert.Equal(0.5f, door.GetComponent<CanvasGroup>()!.Alpha);
        shell.Scene.Click("Knob");
        shell.Scene.Run(0.5);
        Assert.Equal("Not Yet", shell.Scene.Text("Warning/Content/Panel/Title"));
        shell.Scene.Click("Confirm");
        shell.Scene.Run(0.5);

        shell.Get<ShellPagePlayer>().Rank = 28;
        shell.Host.Part<GameMessenger>().Messenger.Send(new PlayerChangedMessage(Server: true));
        Assert.Equal(1f, door.GetComponent<CanvasGroup>()!.Alpha);
        Assert.Equal(0, clicks);
        shell.Scene.Click("Knob");
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_tap_is_seen_for_a_moment()
    {
        using var shell = new ShellScene();
        shell.Scene.ClickAt(new(500, 60));
        shell.Scene.Run(0.1);
        Assert.True(shell.Scene.Has("Taps/Tap"));
        shell.Scene.Run(1);
        Assert.False(shell.Scene.Has("Taps/Tap"));
    }
}
