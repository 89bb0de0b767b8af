/*
 * Registers both services as singletons, so all screens share the votes, edits and deletions that
 * CommentsService remembers.
 */
namespace Nightlore;

internal sealed class CommentsModule : IServiceModule
{
    public void Register(ServiceSlots slots)
    {
        slots.Singleton<CommentsService>();
        slots.Singleton<TranslationService>();
    }
}
