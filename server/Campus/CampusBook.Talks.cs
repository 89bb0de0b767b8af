using Duskmere;

namespace Nightlore.Server;

/// <summary>Short conversations with characters on the campus: each once, and a few a day.</summary>
internal sealed partial class CampusBook
{
    private const string Talks = "CampusTalks";
    private const string Present = "CampusTalk";
    private const int TalksPerDay = 3;

    public PackagePayout Listen(string character)
    {
        if (!Data.CharacterConversations!.TryGetValue(character, out var talk))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        player.Use(Talks, TalksPerDay, Period.Day);
        Heard(character)[talk] = true;
        return call.Give(Present);
    }

    private void OfferTalks()
    {
        var people = call.World.All<Brindle.Battle.MonsterInstance>(player.Uid).Keys
            .Select(x => call.Content.Catalogues.Get<Brindle.Battle.Monster>(x)?.CharacterName).ToHashSet();
        var left = TalksPerDay - player.Used(Talks, Period.Day);
        Data.CharacterConversations = rules.Conversations
            .Where(x => people.Contains(x.Character))
            .Select(x => (x.Character, Next: Array.IndexOf(Heard(x.Character), false, 0, Math.Min(x.Count, CampusUtils.CONVERSATIONS_PER_CHAR))))
            .Where(x => x.Next >= 0)
            .Take(left)
            .ToDictionary(x => x.Character, x => x.Next);
    }

    private bool[] Heard(string character)
    {
        var claimed = Data.CharacterConvoClaimed ??= [];
        return claimed.TryGetValue(character, out var heard) ? heard : claimed[character] = new bool[CampusUtils.CONVERSATIONS_PER_CHAR];
    }
}
