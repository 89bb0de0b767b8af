using Nightlore.Engine;

namespace Nightlore;

/// <summary>Colours the rows in lists of chats: every other one is a little darker, beginning with the first.</summary>
public static class ChatRowShade
{
    private static readonly Color darker = Color.Parse("#F1F1F1");

    public static Color Of(int index) => index % 2 == 0 ? darker : Color.White;
}
