/*
 * Drives the shell with random actions and checks that nothing is left over. The test opens the
 * shell at home, takes a text snapshot with Left, makes 500 turns through Step, closes what is
 * still open and compares a second snapshot with the first. Step starts one of eleven kinds of
 * action without waiting for its end, so actions overlap. The seed alone decides the draws, so a
 * failing seed repeats the same sequence of choices.
 */
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Shell;

public sealed class RandomWalkTests
{
    private static readonly string[] routes =
        ["Home", "Characters", "Campus", "Bag", "Missions", "Letters", "Profile", "Diary", "Album", "Shelf", "Book", "Shelf/Book",
            "LostLetter", "BrokenDoor", "NoTemplate", "Nowhere"];

    /// <summary>Whatever a player, features and failures do at the same time, no object stays behind and no input stays blocked.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void After_500_random_steps_the_home_screen_is_as_it_was(int seed)
    {
        using var shell = new ShellScene();
        shell.Scene.Run(4);
        // Templates keep their sounds, so these are loaded before the count.
        shell.Host.Part<TemplateLibrary>().Get("Shell/Warning");
        shell.Host.Part<TemplateLibrary>().Get("Gallery/Shell/Popup");
        var before = Left(shell);
        // Loaded after the first snapshot, which counts assets, so it has to be released before
        // the second one.
        var picture = shell.Host.Part<AssetLibrary>().Load<Sprite>("GemEmber");
        shell.AwaitFile(() => picture.IsDone);
        var random = new Random(seed);
        for (var i = 0; i < 500; i++)
        {
            // About one turn in three makes two steps with no frame between them, so the second
            // meets the first at its very start.
            Step(shell, random);
            if (random.Next(3) == 0)
                Step(shell, random);
            shell.Scene.Run(random.NextDouble() * 0.5);
        }

        // Features may have asked for more than can be opened at once.
        shell.Scene.Run(120);
        // The array is a copy, because closing a popup changes the collection that is being
        // walked.
        foreach (var pinned in shell.Popups.AllPinnedPopups.ToArray())
            shell.Await(shell.Popups.CloseThisPopupAsync(pinned.Popup!));
        shell.Await(shell.Navigation.GoHomeAsync());
        shell.Host.Part<AssetLibrary>().Release(picture);
        shell.Scene.Run(5);
        Assert.Equal("Home", shell.Stack);
        Assert.Equal(before, Left(shell));

        // And the player can go on.
        shell.Scene.Click("Bag");
        shell.Scene.Run(1);
        Assert.Equal("Home Bag", shell.Stack);
        Assert.Equal(1, shell.Top<ShellPageBag>().Entered);
    }

    private static void Step(ShellScene shell, Random random)
    {
        var popups = shell.Popups;
        var route = routes[random.Next(routes.Length)];
        switch (random.Next(11))
        {
            case 0 or 1 or 2: shell.Navigation.Navigate(route); break;
            case 3 when route is not ("Home" or "Characters" or "Campus"): popups.ShowPopupOnTopByAddressAsync(route).Forget(); break;
            case 4: shell.Navigation.GoBack(); break;
            case 5: shell.Scene.Back(); break;
            case 6: popups.ClosePopupOnTopAsync().Forget(); break;
            case 7: shell.Host.Part<GameMessenger>().Messenger.Send(new GoHomeMessage()); break;
            case 8: popups.ShowWarningPopupOnTopForKeyAsync("UI/Locked").Forget(); break;
            // The index runs from 0, the top of the stack, to 3. On a shorter stack the lookup
            // gives null, the guard fails and the step does nothing.
            case 9 when popups.AllEntriesOnStack.ElementAtOrDefault(random.Next(4))?.Popup is { } view: popups.CloseThisPopup(view); break;
            case 10 when popups.AllPinnedPopups.FirstOrDefault()?.Popup is { } pinned: popups.CloseThisPopup(pinned); break;
        }
    }

    private static string Left(ShellScene shell)
    {
        var scenes = shell.Host.Scenes.All;
        var objects = scenes.SelectMany(x => x.Roots).SelectMany(x => x.GetComponentsInChildren<Transform>())
            // Objects that the first sound creates are used again by the next ones.
            .Where(x => x.Name != "RoutineBehaviourHooks" && x.SceneObject.GetComponent<AudioSource>() is null).ToArray();
        // Kept as text so that a failed comparison shows which line differs. Scene names lose
        // their trailing digits and are sorted, so numbering and order of opening make no
        // difference.
        return $"""
            scenes {scenes.Count}: {string.Join(", ", scenes.Select(x => x.Name.TrimEnd("0123456789".ToCharArray())).Order())}
            objects {objects.Length}
            scopes {objects.Count(x => x.SceneObject.GetComponent<PopupScope>() is not null)}
            blocks {string.Join(", ", shell.Get<IInputService>().Blocks)}
            assets {shell.Host.Part<AssetLibrary>().Count}
            """;
    }
}
