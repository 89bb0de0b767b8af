namespace Nightlore;

/// <summary>Words that many commands of the stage understand. They are read ignoring case.</summary>
public static class CommonCommandKeys
{
    public const string ACTIVE = "Active";
    public const string NAME = "Name";
    public const string LAYER = "Layer";
    public const string TAG = "Tag";
    public const string DESTROY_NAME = "DESTROY";
    public const string CLEAR = "CLEAR";
    public const string AS = "AS";
    public const string Default = "Default";
    public const string Current = "Current";
    public const string To = "To";
    public const string From = "From";
    public const string Alignment = "Alignment";
    public const string SEND_MESSAGE = "SEND_MESSAGE";
    public const string SEND_MESSAGE_INT = "SEND_MESSAGE_INT";
    public const string SEND_MESSAGE_FLOAT = "SEND_MESSAGE_FLOAT";
    public const string SEND_MESSAGE_STRING = "SEND_MESSAGE_STRING";
    public const string SEND_MESSAGE_BOOL = "SEND_MESSAGE_BOOL";
    public const string SET_COMPONENT_PROPERTIES = "SET_COMPONENT_PROPERTIES";
    public const string POSITION = "POSITION";
    public const string WORLD_POSITION = "WORLD_POSITION";
    public const string OFFSET_POSITION = "OFFSET_POSITION";
    public const string LOCAL_POSITION = "LOCAL_POSITION";
    public const string ANCHORED_POSITION = "ANCHORED_POSITION";
    public const string ANCHOR_MIN = "ANCHOR_MIN";
    public const string ANCHOR_MAX = "ANCHOR_MAX";
    public const string ANCHORED_PIVOT = "ANCHORED_PIVOT";
    public const string ANCHORED_OFFSET_MIN = "ANCHORED_OFFSET_MIN";
    public const string ANCHORED_OFFSET_MAX = "ANCHORED_OFFSET_MAX";

    /// <summary>Scripts write ANCHOR_SIZE_DELTA.</summary>
    public const string ANCHORED_SIZE_DELTA = "ANCHOR_SIZE_DELTA";
    public const string ROTATION = "ROTATION";
    public const string LOCAL_ROTATION = "LOCAL_ROTATION";
    public const string LOCAL_SCALE = "LOCAL_SCALE";
    public const string SORTING_ORDER = "SORTING_ORDER";
    public const string SORTING_LAYER = "SORTING_LAYER";
    public const string FADE_IN_NAME = "FADE_IN";
    public const string FADE_OUT_NAME = "FADE_OUT";
    public const string SET_PARENT = "SET_PARENT";
    public const string SET_PARENT_ACTOR = "SET_PARENT_ACTOR";
    public const string SET_PARENT_OBJECT = "SET_PARENT_OBJECT";
    public const string SET_PARENT_WORLD_POSITION_STAYS = "SET_PARENT_WORLD_POSITION_STAYS";
    public const string CONTINUE = "CONTINUE";
    public const string WAIT = "WAIT";
    public const string COLOR = "Color";
    public const string ALPHA = "Alpha";
    public const string ColorModeMultiply = "Multiply";
    public const string ColorModeScreen = "Screen";
    public const string Left = "Left";
    public const string Center = "Center";
    public const string Right = "Right";
    public const string Top = "Top";
    public const string Middle = "Middle";
    public const string Bottom = "Bottom";
    public const string Template = "Template";

    /// <summary>Words that place objects and send them messages, for <see cref="StoryCommandKeyBase.WordsBehind"/>.</summary>
    public const string PlacingWords =
        "POSITION*= WORLD_POSITION*= OFFSET_POSITION*= LOCAL_POSITION*= ANCHOR*= ROTATION*= LOCAL_ROTATION*= LOCAL_SCALE*= LAYER= SORTING_LAYER= SEND_MESSAGE*= SET_COMPONENT_PROPERTIES=";
}
