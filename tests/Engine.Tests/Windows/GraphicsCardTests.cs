/*
 * Checks that the renderer name from OpenGL is enough to tell a graphics card from drawing done by
 * the processor.
 */
using Velmoor.Engine.Windows;

namespace Velmoor.Engine.Tests.Windows;

public class GraphicsCardTests
{
    /// <summary>
    /// A software renderer counts even inside another layer's name, as with zink or virgl. D3D12
    /// occurs on both sides, and LLVM by itself rules out no card.
    /// </summary>
    [Theory]
    [InlineData("llvmpipe (LLVM 15.0.6, 256 bits)", false)]
    [InlineData("zink Vulkan 1.3(llvmpipe (LLVM 15.0.6, 256 bits) (MESA_LLVMPIPE))", false)]
    [InlineData("virgl (LLVMPIPE (LLVM 15.0.6, 256 bits))", false)] // a virtual card on a machine without one
    [InlineData("D3D12 (Microsoft Basic Render Driver)", false)]
    [InlineData("Apple Software Renderer", false)]
    [InlineData("D3D12 (NVIDIA GeForce GTX 1650)", true)]
    [InlineData("Mesa Intel(R) UHD Graphics 620 (KBL GT2)", true)]
    [InlineData("SVGA3D; build: RELEASE;  LLVM;", true)]
    [InlineData("Apple M1", true)]
    public void OpenGL_names_the_processor_when_it_draws_itself(string renderer, bool isCard) => Assert.Equal(isCard, GraphicsCard.IsCard(renderer));
}
