using System.Linq;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime.Driving.WordFilter;
using Quarn.Runtime.Tree.BinaryTree;
using Xunit;

namespace Brimhold.Framework.Tests.Util;

public class WordFilterTests
{
    [Fact]
    public void CharactersFoldToTheirSimplifiedForm() => Assert.Equal(
        "爱碍办后里冲冲勐噼绦垅埝嚯徼漤甯磙a",
        string.Concat("愛礙辦後裏衝沖猛劈絳壟墊謔僥濫寧滾a".Select(CharConver.GetSimp)));

    [Theory]
    [InlineData("一個壞蛋和坏人", "壞蛋 坏人", "一個**和**")]
    [InlineData("abcabd", "abc ab", "*****d")]
    [InlineData("good", "", "good")]
    [InlineData("", "", "")]
    public void WordsAreFoundInEitherForm(string text, string found, string masked)
    {
        var filter = new TrieFilter();
        foreach (var word in new[] { "坏蛋", "壞人", "ab", "abc", "bca", "ab", "" })
            filter.AddKey(word);
        Assert.Equal(5, filter.Count);
        Assert.Equal(found, string.Join(' ', filter.FindAll(text)));
        Assert.Equal(found.Split(' ')[0], filter.FindOne(text));
        Assert.Equal((found.Length > 0, masked), (filter.HasBadWord(text), filter.Replace(text, '*')));
    }

    private static BinaryTreeRoot Tree(params int[] values)
    {
        var tree = new BinaryTreeRoot();
        foreach (var value in values)
            BinaryTreeHelper.CreateTree(tree, value);
        return tree;
    }

    [Fact]
    public void ABinaryTreeIsWalkedInThreeOrders()
    {
        var root = Tree(5, 3, 8, 5).GetTreeRoot()!;
        Assert.Equal(5, root.GetLTreeNode()!.GetRTreeNode()!.GetValue());
        using var log = new FrameworkLog();
        BinaryTreeHelper.PreTraverseBTree(root);
        BinaryTreeHelper.InTraverseBTree(root);
        BinaryTreeHelper.AfterTraveresBTree(root);
        Assert.Equal("5358" + "3558" + "5385", string.Concat(log.All.Select(l => l[^1])));
    }

    [Fact]
    public void ABinaryTreeMayBeAsDeepAsItIsLarge()
    {
        Assert.Equal((0, -1), (BinaryTreeHelper.GetHeight(null), BinaryTreeHelper.GetMax(Tree(-5, -7).GetTreeRoot())));
        var chain = Tree();
        BinaryTreeNode? last = null;
        for (var i = 0; i < 200_000; i++)
        {
            var node = new BinaryTreeNode(i);
            if (last == null)
                chain.SetTreeRoot(node);
            last?.SetRTreeNode(node);
            last = node;
        }
        Assert.Equal((200_000, 199_999), (BinaryTreeHelper.GetHeight(chain.GetTreeRoot()), BinaryTreeHelper.GetMax(chain.GetTreeRoot())));
    }
}
