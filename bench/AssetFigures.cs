/*
 * Compares loading an asset that nobody holds with loading one that is held already. The search
 * for content is timed before that, with a new host in each run, so that no run profits from the
 * one before.
 */
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures the loading of a picture and of a sound, from their files and when they are in memory already.</summary>
public static class AssetFigures
{
    public static void Run()
    {
        using var host = new Host();
        Measure.Print("finding out what there is", () =>
        {
            using var other = new Host();
            ContentFolder.Use(other, ContentFolder.Find());
        });
        ContentFolder.Use(host, ContentFolder.Find());
        var library = host.Part<AssetLibrary>();

        Show<Sprite>("GemEmber", "a picture, 256 x 256");
        Show<Sprite>("CharWesAcademy[Square]", "a part of a portrait");
        Show<Sprite>("uibg_academy", "a background, as large as the screen");
        Show<Actor>("ActorCharWesAcademy", "a person in layers");
        Show<AudioClip>("se_Tap", "a short sound");

        void Show<T>(string address, string what) where T : class
        {
            Measure.Print($"{what}: first load", () =>
            {
                var first = library.Load<T>(address);
                while (!first.IsDone)
                    host.Step(0);
                // A failed load is done as well, but has no result. Throwing keeps it from passing
                // as a fast one.
                if (first.Result is null)
                    throw first.Failure!;
                // Gives up the only handle, so that the next run has to load again.
                library.Release(first);
                host.Step(0);
            });
            // Held during the whole measurement below; otherwise each release there would give up
            // the last handle, and the asset might have to be loaded anew.
            var held = library.Load<T>(address);
            while (!held.IsDone)
                host.Step(0);
            Measure.Print($"{what}: again", () => library.Release(library.Load<T>(address)));
            library.Release(held);
        }
    }
}
