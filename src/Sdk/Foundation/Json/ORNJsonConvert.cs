using Newtonsoft.Json;

namespace ORN.Base.Foundation.ORNObject;

public static class ORNJsonConvert
{
    /// <summary>Compact text, with the members that are null or have their default value.</summary>
    public static string SerializeObject(object? obj) => JsonConvert.SerializeObject(obj, new JsonSerializerSettings
    {
        Formatting = Formatting.None,
        NullValueHandling = NullValueHandling.Include,
        DefaultValueHandling = DefaultValueHandling.Include,
    });
}
