using Brimhold.Engine;
using Quarn.Runtime;

/// <summary>The materials that grey out images or fill them with one colour, shared by all.</summary>
public class MaterialMgr : TSingleton<MaterialMgr>
{
    private Material? grayMaterial;
    private Material? pureColorMat;

    public Material GetUIGrayMaterial() => grayMaterial ? grayMaterial : grayMaterial = new Material(Shader.Find("UI/Image Gray"));

    public Material GetSingleColorMaterial() => pureColorMat ? pureColorMat : pureColorMat = new Material(Shader.Find("UI/Pure Color"));
}
