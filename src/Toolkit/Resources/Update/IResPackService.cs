using System.Collections.Generic;
using Quarn.Modular.Update;

namespace Brimhold.Toolkit.Resources;

/// <summary>The resource packs of this device. Of the packs of one type, such as the languages, one at most is enabled.</summary>
public interface IResPackService
{
    List<ResModuleInfo> GetAllResPackInfo();
    List<ResModuleInfo> GetEnableResPackInfo();

    /// <returns>empty when no pack of the type is enabled</returns>
    string GetEnableResPackNameByType(string type);

    /// <summary>Follows the current configuration; what the player has enabled stays enabled.</summary>
    void UpdateResPackInfo();
    void RemoveResPack(string name);
    void AddResPack(string name, ResModuleInfo info);

    /// <summary>Disables the enabled pack of the same type.</summary>
    /// <returns>whether the pack is enabled now</returns>
    bool EnableResPack(string name);
    void DisableResPack(string name);
}
