using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Shows an <see cref="Actor"/> who breathes, blinks, looks and speaks. It fills the height of its rect and stands in its middle.</summary>
public sealed class ActorImage : Graphic
{
    private const float BreathSeconds = 4.2f;
    private const float BlinkSeconds = 0.13f;
    private const float SyllableSeconds = 0.11f;
    private const float ArrivalSeconds = 0.4f;
    private static readonly string[] syllables = ["Say small", "Say open", "Say round", "Say open", "Closed"];

    [Authored] private string look = "Neutral";

    /// <summary>How far it moves by itself; 0 stands still.</summary>
    [Authored] private float liveliness = 1;
    private AssetHandle<Actor> handle;
    [Authored] private string? address;
    private bool isCreated;
    private float time;
    private float nextBlink = 2;
    private float nextSyllable;
    private float speaksUntil;
    private int syllable;
    private bool isLoading;
    private float arrivedAt = -ArrivalSeconds;

    /// <summary>Which choice of each layer is shown: Neutral, Smile, Laugh, Smug, Shy, Angry, Worried, Sad, Surprised, Closed.</summary>
    public string Look { get => look; set => look = value; }

    public float Liveliness { get => liveliness; set => liveliness = value; }

    public bool IsSpeaking => time < speaksUntil;

    /// <summary>The one asked for last is not there yet, or just fading in.</summary>
    public bool IsArriving => isLoading || Actor is not null && time < arrivedAt + ArrivalSeconds;

    public Actor? Actor => handle.IsValid ? handle.Result : null;

    /// <summary>The one shown, such as ActorCharWesAcademy. The former stays until the new one is there.</summary>
    public string? Address
    {
        get => address;
        set
        {
            if (address == value)
                return;
            address = value;
            if (isCreated)
                Load();
        }
    }

    /// <summary>Moves the mouth for a while.</summary>
    public void Speak(float seconds) => speaksUntil = time + seconds;

    public void FallSilent() => speaksUntil = 0;

    protected override void OnCreated()
    {
        isCreated = true;
        Load();
    }

    protected override void OnDestroyed() => Host.Part<AssetLibrary>().Release(handle);

    protected override void OnUpdate()
    {
        time += Host.Time.Delta;
        if (Actor is null)
            arrivedAt = time;
        if (time > nextBlink + BlinkSeconds)
            nextBlink = time + 1.5f + 4 * Host.Random.NextSingle();
        if (IsSpeaking && time > nextSyllable)
        {
            nextSyllable = time + SyllableSeconds;
            syllable = (syllable + 1 + Host.Random.Next(syllables.Length - 1)) % syllables.Length;
        }
    }

    protected internal override void Draw(Painter painter)
    {
        if (Actor is not { } actor)
            return;
        var rect = Rect.Rect;
        var scale = rect.Height / actor.Size.Y;
        var breath = liveliness * MathF.Sin(time * MathF.Tau / BreathSeconds);
        var nod = liveliness * 0.5f * MathF.Sin(time * MathF.Tau / (2.7f * BreathSeconds));
        BeginPerson(painter);
        painter.Translate(new(rect.Center.X - actor.Size.X * scale / 2, rect.Y));
        painter.Scale(new(scale, scale));
        for (var i = 0; i < actor.Layers.Count; i++)
        {
            var layer = actor.Layers[i];
            if (layer.Choice is not null && layer.Choice != ChoiceFor(actor, layer.Name))
                continue;
            painter.Save();
            if (layer.Name == "Body")
            {
                painter.Scale(new(1, 1 + 0.002f * breath));
            }
            else
            {
                painter.Translate(actor.Neck + new Vector2(0, 2 * breath));
                painter.Rotate(nod);
                painter.Translate(-actor.Neck);
            }
            painter.DrawTexture(actor.Texture, layer.Part, layer.Place, Color);
            painter.Restore();
        }
        painter.Restore();
    }

    /// <summary>Whoever comes to a place that was seen empty fades in, as one picture and not layer by layer.</summary>
    private void BeginPerson(Painter painter)
    {
        var here = (time - arrivedAt) / ArrivalSeconds;
        if (here < 1)
            painter.BeginLayer(here);
        else
            painter.Save();
    }

    private string ChoiceFor(Actor actor, string layer)
    {
        if (layer == "Eyes" && time > nextBlink)
            return "Closed";
        if (layer == "Mouth" && IsSpeaking && actor.Has(layer, syllables[syllable]))
            return syllables[syllable];
        return actor.Has(layer, look) ? look : "Neutral";
    }

    private void Load()
    {
        var assets = Host.Part<AssetLibrary>();
        if (string.IsNullOrEmpty(address))
        {
            assets.Release(handle);
            (handle, isLoading) = (default, false);
            return;
        }

        var wanted = address;
        isLoading = true;
        assets.Load<Actor>(wanted).WhenDone(loaded =>
        {
            if (address == wanted)
                isLoading = false;
            if (IsDestroyed || address != wanted || loaded.Status != AssetStatus.Succeeded)
            {
                assets.Release(loaded);
                return;
            }
            assets.Release(handle);
            handle = loaded;
        });
    }
}
