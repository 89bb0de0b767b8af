using Duskmere;

namespace Nightlore.Server;

/// <summary>Stores the progress in a character's text messages, and pays the rewards for affinity, each once.</summary>
internal sealed class StoryChatHandler : RequestHandler<StoryChatRequest, StoryChatResponse>
{
    private const string Reward = "AffinityStep";

    public override StoryChatResponse Answer(StoryChatRequest request, Call call) => request switch
    {
        { Character: { } chat, Progress: { } progress } => Keep(chat, progress, call),
        { Character: { } person, Reward: { } level } => Pay(person, level, call),
        _ => throw new Refusal(APIExceptionConstants.NOT_FOUND),
    };

    /// <summary>Whether the chapter is open for the player.</summary>
    private static StoryChatResponse Keep(string name, StoryChatProgress progress, Call call)
    {
        var player = call.Player;
        var chats = call.Content.Once(static x => x.Catalogues.Read<Dictionary<string, StoryChatData>>("StoryChat.json"));
        if (!chats.TryGetValue(name, out var chat) || !progress.Fits(chat))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);

        var affinity = Tables.AffinityLevel(player.Amount(Stock.CharacterAffinity, chat.Character ?? ""));
        var read = StoriesRead.Of(player, call);
        var begun = progress.Chapter + (progress.ChapterProgress > 0 ? 1 : 0);
        if (!chat.Chapters!.Take(begun).All(x => x.IsOpen(affinity, player.Record.StoryProgress, story => read.Watched.Values.Any(y => y.Contains(story)))))
            throw new Refusal(APIExceptionConstants.MISSION_NOT_FINISHED);

        player.Record.StoryProgress[name] = progress;
        player.SaveRecord();
        return new();
    }

    private static StoryChatResponse Pay(string person, int level, Call call)
    {
        var player = call.Player;
        if (level < 1 || level > Tables.AffinityLevel(player.Amount(Stock.CharacterAffinity, person)))
            throw new Refusal(APIExceptionConstants.MISSION_NOT_FINISHED);
        var claimed = player.Record.AffinityRewardClaims.GetValueOrDefault(person) ?? [];
        if (claimed.Contains(level))
            throw new Refusal(APIExceptionConstants.ALREADY_CLAIMED);
        player.Record.AffinityRewardClaims[person] = [.. claimed, level];
        player.SaveRecord();
        return new() { Payout = call.Give(Reward) };
    }
}
