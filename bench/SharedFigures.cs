using System.Diagnostics;
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>Measures the answer to a login of a player who owns much.</summary>
public static class SharedFigures
{
    private const int Characters = 500;
    private const int Rounds = 50;

    public static void Run()
    {
        var login = Login();
        var body = CommonUtils.SerializeBinary(login);
        var text = CommonUtils.Serialize(login);

        var encoding = Milliseconds(() => CommonUtils.SerializeBinary(login));
        var decoding = Milliseconds(() => CommonUtils.DeserializeBinary<LoginResponse>(body));

        Console.WriteLine(
            $"Login with {Characters} characters: encode {encoding:F2} ms, decode {decoding:F2} ms, {body.Length:N0} bytes sent ({text.Length:N0} characters of JSON)");
    }

    private static LoginResponse Login()
    {
        var random = new Random(1);
        var login = new LoginResponse { Session = "session", Cluster = "A" };
        for (var i = 0; i < Characters; i++)
        {
            var character = new MonsterInstance
            {
                ModelType = "Char" + i,
                Xp = random.Next(1_000_000),
                LimitBreak = random.Next(5),
                Awakening = random.Next(Tables.MAX_AWAKENING + 1),
                PostCard = Held<PostCardInstance>("PC" + i, random),
                MainAccessory = Held<AccessoryInstance>("Ring" + (i % 40), random),
            };
            login.Incidentals.AddMob("player", character.ModelType, character);
        }

        return login;
    }

    private static T Held<T>(string type, Random random)
        where T : CommonEquipable, new() =>
        new()
        {
            ModelType = type, HistoryLevel = random.Next(Tables.MAX_HISTORY_LEVEL + 1), ArcaneLevel = random.Next(Tables.MAX_ARCANE_LEVEL + 1),
            Gems = ["Ruby" + random.Next(6), "Opal" + random.Next(6)]
        };

    /// <summary>Returns the median time of many rounds, after warming up.</summary>
    private static double Milliseconds(Func<object?> work)
    {
        var times = new double[Rounds];
        for (var round = -Rounds; round < Rounds; round++)
        {
            var start = Stopwatch.GetTimestamp();
            work();
            times[Math.Max(round, 0)] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        return times.Order().ElementAt(Rounds / 2);
    }
}
