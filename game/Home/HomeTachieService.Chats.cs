using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lines at home: which may be said now, and which were said.</summary>
public sealed partial class HomeTachieService
{
    private const string HomeScreenChatFilename = "HomeScreenChat.json";
    private const string Tag = nameof(HomeTachieService);

    private HomeChatRules? rules;

    /// <summary>Whether letters wait; set by the mailbox.</summary>
    public Func<bool>? HasMail { get; set; }

    /// <summary>A greeting was said today. Only from then on does the character speak unasked.</summary>
    public bool IsCompanyToday =>
        State is { First2DaysUtx: { } last } && HomeChatMoment.LocalTimeOf(last).Date == HomeChatMoment.LocalTimeOf(timeService.NowUTX).Date;

    private HomeData? State => playerSave.Data is { } save ? save.HomeData ??= new() : null;

    /// <summary>Reads the schedule once. After a failure the next call tries again.</summary>
    public async Task FetchHomeScreenChatScheduleAsync()
    {
        if (rules is not null)
            return;
        var file = await jsonInvalidationService.GetValidatedJson<HomeScreenChat>(HomeScreenChatFilename)
            ?? throw new IOException($"{HomeScreenChatFilename} can't be had: without it nobody knows what to say at home.");
        rules ??= new(file, x => logger.LogError(Tag, x));
    }

    /// <summary>All lines that the shown character may say now.</summary>
    public async Task<List<HomeScreenScheduleItemResult>> GetSchedules(IEnumerable<HomeScreenChatType> types)
    {
        await FetchHomeScreenChatScheduleAsync();
        if (GetActiveTachieFromCardOrCharacterOrPreview is not { CharacterName: { } character } tachie || State is not { } state)
            return [];
        return rules!.Find(types, new(timeService.NowUTX, state)
        {
            Character = character,
            Script = tachie.HomeScript ?? "",
            AffinityLevel = characterService.AffinityLevelForCharacter(character),
            HasMail = HasMail?.Invoke() == true,
            PlayerBirthday = player.BirthdayChangeFree ? default : (player.BirthMonth, player.BirthDay),
        });
    }

    public void SaveHomeScriptDialogue(HomeScreenScheduleItemResult said)
    {
        var script = GetActiveTachieFromCardOrCharacterOrPreview?.HomeScript ?? "";
        if (State is { } state && rules?.Record(state, said.Type, script, said.Node, timeService.NowUTX) == true)
            playerSave.WriteAsync().Forget();
    }

    /// <summary>Lets the lines of a type be said again.</summary>
    public async Task ResetStateTypeAsync(HomeScreenChatType type)
    {
        await FetchHomeScreenChatScheduleAsync();
        if (State is { } state)
            rules!.Forget(state, type);
    }
}
