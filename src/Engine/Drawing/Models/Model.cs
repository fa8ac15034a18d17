using Velmoor.Engine.Animation;

namespace Velmoor.Engine.Drawing.Models;

/// <summary>The visible body of a person, a beast, a weapon or a prop, put together from its recipe.</summary>
public sealed class Model : Renderer
{
    private readonly List<string> _worn = [];
    private string _recipe = "";
    private ModelPlan? _plan;

    /// <summary>The name of a file in content/people, gear or props, and the rarity of a piece: "BreadKnife:4" is a legendary one.</summary>
    public string Recipe
    {
        get => _recipe;
        set
        {
            _recipe = value;
            _plan = null;
        }
    }

    /// <summary>The recipes of all that it holds and wears besides what its own recipe gives it.</summary>
    public IReadOnlyList<string> Worn
    {
        get => _worn;
        set
        {
            if (value == _worn)
                return;
            _worn.Clear();
            _worn.AddRange(value);
            _plan = null;
        }
    }

    /// <summary>By night it stays as easy to see as people are: for what flies through a fight.</summary>
    public bool KeepsColours { get; set; }

    /// <summary>A hero behind it doesn't shine through it.</summary>
    public bool StaysWhole { get; set; }

    /// <summary>How it is put together just now.</summary>
    public ModelPlan Plan => _plan ??= RecipeBook.Plan(_recipe, _worn);

    /// <summary>Moves its bones. Without one it stands as its recipe says.</summary>
    internal Rig? Rig { get; private set; }

    public void Wear(string thing)
    {
        if (_worn.Contains(thing))
            return;
        _worn.Add(thing);
        _plan = null;
    }

    public void TakeOff(string thing)
    {
        if (_worn.Remove(thing))
            _plan = null;
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        Rig = Find<Rig>();
    }
}
