using System.Reflection;
using Autofac;
using Autofac.Builder;

namespace Brindle;

/// <summary>
/// Registers classes that are created by their constructor with the most parameters. The container's own way compiles a factory for every class
/// at once, which takes a tenth of the game's start, although most services are created only once and many never.
/// </summary>
public static class ServiceRegistration
{
    public static IRegistrationBuilder<T, SimpleActivatorData, SingleRegistrationStyle> RegisterService<T>(this ContainerBuilder builder) where T : notnull =>
        builder.Register(static context => (T)Make(typeof(T), context));

    public static IRegistrationBuilder<object, SimpleActivatorData, SingleRegistrationStyle> RegisterService(this ContainerBuilder builder, Type type)
    {
        var registration = RegistrationBuilder.ForDelegate(type, (context, _) => Make(type, context));
        registration.RegistrationData.DeferredCallback = builder.RegisterCallback(x => RegistrationBuilder.RegisterSingleComponent(x, registration));
        return registration;
    }

    private static object Make(Type type, IComponentContext context)
    {
        var constructor = type.GetConstructors().MaxBy(static x => x.GetParameters().Length)
            ?? throw new InvalidOperationException($"{type.Name} needs a public constructor to be a service.");
        var services = Array.ConvertAll(constructor.GetParameters(),
            x => x.HasDefaultValue ? context.ResolveOptional(x.ParameterType) ?? x.DefaultValue : context.Resolve(x.ParameterType));
        return constructor.Invoke(BindingFlags.DoNotWrapExceptions, null, services, null);
    }
}
