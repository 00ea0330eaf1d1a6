using System;

namespace Quarn
{
    /// <summary>Marks a field that injection fills with the repository's object for the field's type.</summary>
    [AttributeUsage(AttributeTargets.Field)]
    public sealed class Autowired(Type? identifier = null) : Attribute
    {
        /// <summary>A note for the reader; injection goes by the field's own type.</summary>
        public Type? Identifier { get; } = identifier;
    }
}

namespace Quarn.Modular.Ioc
{
    /// <summary>Receives the injection step of its core.</summary>
    public interface IInjectable
    {
        void Inject();
    }

    /// <summary>Told after each single field that injection has filled.</summary>
    public interface IInjectHandle
    {
        void OnInjectDone();
    }
}
