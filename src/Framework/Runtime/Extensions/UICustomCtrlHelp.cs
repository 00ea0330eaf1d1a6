using Brimhold.Engine;

/// <summary>Holds the templates of items that several panels use.</summary>
public class UICustomCtrlHelp : Behaviour
{
    public GameObject? HeroCardItem;
    public GameObject? HeroSmallCard;
    public GameObject? SkillItem;
}
