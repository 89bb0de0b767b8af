using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

/// <summary>The same app inside a comic, driven by its timeline.</summary>
public sealed class ShortFilmTimelineTests
{
    private const string Comic = """
        <object name="Comic" fill="parent"><ControlSequenceDirector Title="Comics/Title"/> <AudioSequenceDirector/>
          <TimelineDirector><timeline duration="20">
            <markers><SignalMarker at="0.5" signal="LampTokHeartsShow"/> <SignalMarker at="4" signal="LampTokDialogue" name="Comics/TrunkFirst"/> <SignalMarker at="19" signal="WaitForInput"/></markers>
            <tracks>
              <LampTokTrack InitialLikes="100"><clips><clip start="1" end="10" m_UserNameLocalizeKey="UI/LampTokMax" m_Likes="400" m_Followers="9"/></clips></LampTokTrack>
              <LampTokCommentsTrack><clips><clip start="2" end="9" m_Comments="Comics/Socks, Comics/Novel"/></clips></LampTokCommentsTrack>
            </tracks>
          </timeline></TimelineDirector>
        </object>
        """;

    [Fact]
    public void Its_clip_opens_it_counts_comments_and_closes_it()
    {
        using var played = new PlayedScreen("Comic");
        var templates = played.Scene.Host.Part<TemplateLibrary>();
        templates.Add("ShortFilmComic", templates.Parse(Comic));
        var opening = played.Popups.ShowPopupOnTopAsync<GenericTimelineSequenceView>("ShortFilmComic");
        played.Until(() => opening is { IsCompleted: true, Result.ControlSequenceDirector: not null });
        var director = opening.Result!.RootDirector!;

        played.Until(() => played.Scene.Has("LampTok"));
        played.Scene.Run(5 - director.Time);
        var app = played.Scene.Find<LampTokFragment>("LampTok");
        Assert.Equal(200, app.Likes, 2f);
        Assert.Equal((9, "@MaxRows"), (app.Followers, played.Scene.Text("LampTok/Description/Name")));
        Assert.Equal(["The book, half read", "The warm socks"], app.Comments.Select(x => x.GetComponentInChildren<Label>()!.Text));
        Assert.Equal("Trunk first.", app.Chat.LineText!.Text);

        played.Scene.Run(6);
        Assert.False(played.Scene.Has("LampTok"));
        Assert.Empty(played.Complaints);
    }
}
