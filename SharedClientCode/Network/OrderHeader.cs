namespace Duskmere;

/// <summary>Tells how many changes of the world an answer knows of. Answers may overtake each other, and then only the newest counts.</summary>
public static class OrderHeader
{
    public const string Name = "Order";
}
