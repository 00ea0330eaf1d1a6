using ORN.Core.Components.VO;

namespace ORN.Core.Components;

/// <summary>A service of the SDK that lives as long as the program. Only its state begins and ends with the SDK.</summary>
public interface IComponent
{
    void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
    }

    /// <summary>All components have heard <see cref="OnInit"/>.</summary>
    void OnInitialized()
    {
    }

    void Reset()
    {
    }

    void OnGameIdChanged(string oldOne, string newOne)
    {
    }

    void OnUserIdChanged(string oldOne, string newOne)
    {
    }

    /// <param name="meta">JSON with secrets in it: not for the log.</param>
    void OnMetaLoaded(string meta)
    {
    }
}
