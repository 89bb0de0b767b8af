using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>What players can change about the game and themselves, and which of it is kept for the next start.</summary>
public sealed class SettingsTests : IDisposable
{
    private readonly PlayedGame game = new();
    private GalleryScene scene = null!;

    private IAudioManager Audio => game.Services.Resolve<IAudioManager>();
    private string Language => game.Services.Resolve<IEngineLocalization>().GetSelectedLocaleCode();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Volumes_and_wishes_are_kept()
    {
        StartAtHome();
        OpenSettings();
        scene.SavePicture("settings");
        Assert.DoesNotContain(nameof(UserSettingsRequest), game.Asked);
        Assert.Equal(("100", "40", "100", "55"), Volumes());

        scene.Drag("Music/Slider/Track/Knob", new(2000, 0));
        scene.Drag("Voices/Slider/Track/Knob", new(-2000, 0));
        Assert.Equal((1, 0), (Audio.GetVolumeLinear(AudioChannelType.BGM), MathF.Round(Audio.GetVolumeLinear(AudioChannelType.Voice), 3)));
        scene.Click("Earthquake/Switch");
        game.Until(() => game.Player.User!.BlockEarthquakes);
        scene.Click("Header/Back");
        game.Until(() => !scene.Has("Settings/Content"));

        StartAtHome();
        OpenSettings();
        Assert.Equal(("100", "100", "0", "55"), Volumes());
        Assert.Equal((false, true), (scene.Find<SwitchToggle>("Earthquake/Switch").IsOn, scene.Find<SwitchToggle>("SSRGet/Switch").IsOn));

        // The player may close the window now, so the setting must be saved at once.
        scene.Drag("Music/Slider/Track/Knob", new(-2000, 0));
        game.Until(() => File.ReadAllText(game.SaveFile).Contains("\"BgmVolume\":0,"));
    }

    [Fact]
    public void A_wish_that_the_server_does_not_hear_closes_the_screen()
    {
        StartAtHome();
        OpenSettings();
        game.Unanswered = nameof(UserSettingsRequest);
        scene.Click("SSRGet/Switch");
        game.Until(() => scene.Has("Warning"));
        scene.Run(1);
        scene.Click("Warning/Content/Panel/Confirm");
        game.Until(() => !scene.Has("Settings/Content"));
        scene.Run(1);
        OpenSettings();
        Assert.True(scene.Find<SwitchToggle>("SSRGet/Switch").IsOn);
    }

    [Fact]
    public void Another_language_restarts_the_game_unless_the_player_goes_back()
    {
        StartAtHome();
        var (former, back) = (Language, game.Services.Resolve<IEngineLocalization>().GetLocalizedString("SettingsLanguageChangeRestartCancel"));
        OpenSettings();
        ChooseAnotherLanguage();
        Assert.NotEqual(former, Language);
        scene.SavePicture("settings-language");
        // The way back is also written in the former language, for players who can't read the new one.
        Assert.EndsWith("\n" + back, scene.Text("Confirmation/Content/Panel/Buttons/Cancel/Content/Label"));
        scene.Click("Confirmation/Content/Panel/Buttons/Cancel");
        game.Until(() => Language == former);
        game.Until(() => !scene.Has("Confirmation"));
        scene.Run(1);
        Assert.False(scene.Has("Confirmation"), "Going back asks nothing.");

        scene.Drag("Music/Slider/Track/Knob", new(2000, 0));
        ChooseAnotherLanguage();
        var chosen = Language;
        scene.Click("Confirmation/Content/Panel/Buttons/Confirm");
        game.Until(() => !scene.Has("Settings"));
        game.ComeHome(scene);
        Assert.Equal((chosen, 1), (Language, Audio.GetVolumeLinear(AudioChannelType.BGM)));
    }

    [Fact]
    public void Only_the_right_word_deletes_the_account()
    {
        StartAtHome();
        OpenSettings();
        Delete("delete");
        scene.Click("Warning/Content/Panel/Confirm");
        game.Until(() => !scene.Has("Warning"));
        Assert.DoesNotContain(nameof(AccountsRequest), game.Asked);

        Delete("DELETE");
        Assert.Contains(nameof(AccountsRequest), game.Asked);
        Assert.True(scene.Has("Settings/Content"), "The game restarts when the player has read the answer.");
        scene.Click("Warning/Content/Panel/Confirm");
        game.Until(() => !scene.Has("Settings"));
        // The account can still be kept.
        game.Until(() => scene.Has("Confirmation"));
    }

    [Fact]
    public void A_name_is_shown_once_the_server_takes_it()
    {
        StartAtHome();
        Assert.True(scene.Has("Called/Nameless"));
        EnterName("moron");
        game.Until(() => scene.Has("Warning"));
        scene.Run(1);
        scene.Click("Warning/Content/Panel/Confirm");
        scene.Run(1);

        // The typed name is still there, so that the player can correct it.
        Assert.Equal(("moron", true), (scene.Find<TextField>("NameInput").Text, scene.Has("Called/Nameless")));
        scene.Key(Key.A, KeyModifiers.Control);
        scene.Type("Rowan Ashby");
        scene.Key(Key.Enter);
        game.Until(() => !scene.Has("NameInput"));
        scene.Run(1);
        Assert.Equal(("Rowan Ashby", false), (scene.Text("Called/Name"), scene.Has("Called/Nameless")));

        // From now on the name leads to the page that shows the price of another one.
        scene.Click("About/Called");
        game.Until(() => scene.Has("Profile/Content"));
    }

    private (string, string, string, string) Volumes() =>
        (scene.Text("Master/Value"), scene.Text("Music/Value"), scene.Text("Voices/Value"), scene.Text("Effects/Value"));

    private void ChooseAnotherLanguage()
    {
        var choice = scene.Find<Dropdown>("Reading/Language");
        choice.Value = (choice.Value + 1) % choice.Options.Count;
        game.Until(() => scene.Has("Confirmation"));
        scene.Run(1);
    }

    private void Delete(string word)
    {
        scene.Click("Page/DeleteAccount");
        game.Until(() => scene.Has("Confirmation"));
        scene.Run(1);
        scene.Click("Confirmation/Content/Panel/Buttons/Confirm");
        game.Until(() => scene.Has("TextInput"));
        scene.Run(1);
        scene.Type(word);
        scene.Click("TextInput/Content/Panel/Buttons/Confirm");
        game.Until(() => scene.Has("Warning"));
        scene.Run(1);
    }

    private void EnterName(string name)
    {
        scene.Click("About/Called");
        game.Until(() => scene.Has("NameInput"));
        scene.Run(1);
        scene.Type(name);
        scene.Key(Key.Enter);
    }

    private void StartAtHome()
    {
        game.Start();
        scene = new(game.Host);
        game.ComeHome(scene);
        scene.Run(1);
    }

    private void OpenSettings()
    {
        game.Until(() => scene.Has("News/More"));
        scene.ClickDoor("Settings");
        game.Until(() => scene.Has("Settings/Content"));
        scene.Run(1);
    }
}
