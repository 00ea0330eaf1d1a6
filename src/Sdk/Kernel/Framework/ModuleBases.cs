using ORN.Core.Components.Session;
using ORN.Core.Configuration;

namespace ORN.Core.Components.Module;

/// <summary>A feature of the SDK, kept in the registry until the SDK ends.</summary>
public interface IModuleBase
{
    void OnInit();
    void OnInitialized();

    /// <summary>The SDK ends, or starts anew.</summary>
    void OnRest();
    void OnGameIdChanged(string oldOne, string newOne);
    void OnUserIdChanged(string oldOne, string newUserId);

    /// <inheritdoc cref="IComponent.OnMetaLoaded"/>
    void OnMetaLoaded(string meta);
}

/// <summary>A module that is made when it is first asked for.</summary>
public abstract class AbstractModuleBase : IModuleBase
{
    public ORNConfiguration Configuration => ComponentManager.DataCenterCmpt().Configuration;

    public ISession? CurrentSession => ComponentManager.SessionCmpt().CurrentSession;

    public virtual void OnInit()
    {
    }

    public virtual void OnInitialized()
    {
    }

    public virtual void OnRest() => Destroy();

    public virtual void OnGameIdChanged(string oldOne, string newOne)
    {
    }

    public virtual void OnUserIdChanged(string oldOne, string newUserId)
    {
    }

    public virtual void OnMetaLoaded(string meta)
    {
    }

    public abstract void Destroy();
}

/// <summary>A module that the SDK's start makes, before the components have their configuration.</summary>
public abstract class CompatProxyModuleBase(ORNConfiguration configuration) : IModuleBase
{
    public ORNConfiguration Configuration { get; } = configuration;

    public void OnRest() => Destroy();

    public virtual void OnGameIdChanged(string oldOne, string newOne)
    {
    }

    public virtual void OnUserIdChanged(string oldOne, string newUserId)
    {
    }

    public virtual void OnMetaLoaded(string meta)
    {
    }

    public abstract void OnInit();
    public abstract void OnInitialized();
    public abstract void Destroy();
}
