namespace Duskmere;

public static partial class Tables
{
    /// <summary>
    /// What one training step gives: less, the closer the potential is to its maximum.
    /// The curves are in 32-bit floats, but for two pieces that were always computed with more.
    /// </summary>
    public static int PotentialToGain(long current, long maximum, PotentialTrainingClass trainingClass)
    {
        var reached = (float)current / maximum;
        return trainingClass switch
        {
            PotentialTrainingClass.C => reached switch
            {
                < 0.15f => 30,
                <= 0.18f => (int)(reached * -466.67f + 100f),
                <= 0.2f => (int)(reached * -250f + 61f),
                <= 0.27f => (int)((double)reached * -128.57 + 36.71),
                <= 0.35f => (int)((double)(reached * 25f) + 8.75),
                _ => 0,
            },
            PotentialTrainingClass.B => reached switch
            {
                < 0.25f => 48,
                <= 0.35f => (int)(reached * -80f + 68f),
                <= 0.43f => (int)(reached * -300f + 145f),
                <= 0.6f => (int)(reached * -40f + 34f),
                _ => 10,
            },
            PotentialTrainingClass.A => reached switch
            {
                < 0.6f => 80,
                <= 0.7f => (int)(reached * -500f + 380f),
                _ => 30,
            },
            PotentialTrainingClass.S => 140,
            _ => 0,
        };
    }

    /// <summary>The classes that are open to a player.</summary>
    public static (PotentialTrainingClass Lowest, PotentialTrainingClass Highest) VIPPerks_PotentialTrainingAvailability(
        int vipLevel,
        int playerRank)
    {
        var highest = vipLevel switch
        {
            >= 7 and <= MAX_VIP_LEVEL => PotentialTrainingClass.S,
            >= 3 and <= 6 => PotentialTrainingClass.A,
            >= 0 and <= 2 => playerRank > 99 ? PotentialTrainingClass.A : PotentialTrainingClass.B,
            _ => PotentialTrainingClass.C,
        };
        return (PotentialTrainingClass.C, highest);
    }
}
